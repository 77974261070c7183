import { Orvia } from '@/core/orvia'

const initial = (word: string) => `${word[0]}.`

/** "Jane Q D.", and on the phone "Jane Q.D." */
export function username(fullName?: string | null): string | undefined {
  if (!fullName) return undefined
  const words = fullName.trim().split(/\s+/)
  if (words.length === 1) return fullName
  return Orvia.rootScope.isMobileView
    ? `${words[0]} ${words.slice(1).map(initial).join('')}`
    : [...words.slice(0, -1), initial(words.at(-1)!)].join(' ')
}

declare module '@/core/orvia' { interface Filters { username: typeof username } }
Orvia.filter('username', username)
