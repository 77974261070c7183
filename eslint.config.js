/*
 * Sets the lint rules for the whole project and turns its layering and browser limits into errors.
 * Entries apply in order, and a later entry that sets the same rule for a file replaces the
 * earlier options instead of merging with them. `only` builds one entry per layer; its pattern
 * matches both `@/shared/x` and `../../shared/x`, so neither form gets round the import direction.
 */
import vue from 'eslint-plugin-vue'
import { defineConfig } from 'eslint/config'
import ts from 'typescript-eslint'

// Imports run one way: modules and views, then shared, then core. A lower
// folder gets what it needs from a higher one by name, from `Orvia`.
const only = (rooms, forbidden) => ({
  files: rooms.map((room) => `src/${room}/**/*.{ts,vue}`),
  ignores: ['**/*.test.ts'],
  rules: {
    '@typescript-eslint/no-restricted-imports': ['error', {
      patterns: [{
        regex: `(^@|\\.\\.)/(${forbidden.join('|')})/`,
        message: 'Ask Orvia for it by name: imports run from modules and views to shared to core.',
      }],
    }],
  },
})

/**
 * The presets come before the project's own rules, so that the switches to `off` win. The `core`
 * and `shared` entries set the same rule, which works because their globs don't overlap; a second
 * import restriction for either folder would have to go into its pattern.
 */
export default defineConfig(
  { ignores: ['dist*/', 'node_modules/', 'src/{components,controllers}.d.ts', 'public/'] },
  ts.configs.recommended,
  vue.configs['flat/essential'],
  {
    files: ['**/*.vue'],
    languageOptions: { parserOptions: { parser: ts.parser } },
  },
  {
    rules: {
      'no-undef': 'off',
      'vue/multi-word-component-names': 'off',
      'vue/no-v-html': 'error',
      'vue/no-mutating-props': 'off', // Templates write to the `vm` of their controller, which is a prop.
      '@typescript-eslint/no-empty-object-type': 'off',
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', varsIgnorePattern: '^_', caughtErrors: 'none' }],
      '@typescript-eslint/no-explicit-any': 'error',
    },
  },
  {
    files: ['src/**/*.{ts,vue}'],
    ignores: ['**/*.test.ts'],
    rules: {
      'no-restricted-syntax': ['error', {
        selector: 'Literal[regex.pattern=/\\(\\?<[=!]/]',
        message: 'Safari before 16.4 knows no lookbehind, and refuses the whole file.',
      }, {
        selector: '[property.name=/^(with|to(Reversed|Sorted|Spliced)|requestSubmit)$/], [object.name="AbortSignal"]',
        message: 'Safari 15 has no such function.',
      }],
    },
  },
  {
    files: ['src/**/*.{ts,vue}'],
    ignores: ['src/core/storage/**', '**/*.test.ts'],
    rules: {
      'no-restricted-globals': ['error', ...['localStorage', 'sessionStorage'].map((name) => (
        { name, message: 'Take `inBrowser` or `inTab`: what is stored goes with its owner.' }))],
    },
  },
  only(['core'], ['shared', 'views', 'modules', 'routes']),
  only(['shared'], ['views', 'modules', 'routes']),
)
