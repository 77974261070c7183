import { readFileSync, readdirSync } from 'node:fs'
import { join, sep } from 'node:path'
import ts from 'typescript'
import { compileTemplate, parse } from 'vue/compiler-sfc'
import { OV_CONSTANTS } from '../src/core/constants/index.ts'

const TRANSLATES = ['$t', 'translate', 'translateMarkup']
/** Texts under these names are skipped: they are for the code or for analytics, or exist in both languages already. */
const NOT_READ = /event|track|mixpanel|exception|(error|_message)$|^(en|es|id|key|name|type|url|class|includes|startsWith|endsWith|format)$/i
/** Files without texts for members to translate: samples, services, and a form that is signed in English. */
const NOT_SHOWN = /^(modules\/guides|views\/commitment_form)|Service\.ts$/
const SENTENCE = /^(\[\[|[“"'¿]?[A-Z]).*\s.*([.?!:]|\]\])$/s
const LABEL = /^[A-Z][a-z]+( |$)/

interface Text { text: string, file: string, names?: string[], isAsked: boolean }
const texts: Text[] = []
/** Names of properties whose value is translated later, such as `heading`. */
const handedOn = new Set<string>()
/** Texts that have their Spanish beside them: the keys of records named `es`. */
const ownSpanish = new Set<string>()

/** The script of a file, with its Vue template compiled to a render function. */
function scriptOf(file: string) {
  const source = readFileSync(join('src', file), 'utf8')
  if (!file.endsWith('.vue')) return source
  const { scriptSetup, template } = parse(source).descriptor
  const drawn = template && compileTemplate({
    id: file, filename: file, source: template.content, compilerOptions: { expressionPlugins: ['typescript'], hoistStatic: false },
  }).code
  return `${scriptSetup?.content ?? ''}\n${drawn ?? ''}`
}

/** The text of a literal, or of several joined by "+". */
function textOf(node: ts.Node): string | undefined {
  if (ts.isStringLiteralLike(node)) return node.text
  if (!ts.isBinaryExpression(node) || node.operatorToken.kind !== ts.SyntaxKind.PlusToken) return undefined
  const [start, end] = [textOf(node.left), textOf(node.right)]
  return start === undefined || end === undefined ? undefined : start + end
}

const nameOf = (node: ts.Node): string => ts.isPropertyAccessExpression(node) ? node.name.text
  : ts.isIdentifier(node) || ts.isStringLiteralLike(node) ? node.text.replace(/-(\w)/g, (_, letter: string) => letter.toUpperCase()) : ''

/** Collects the texts in a node. `names` are the properties and variables around it, or `undefined` where nothing is shown to members. */
function read(node: ts.Node, file: string, names: string[] | undefined, isAsked = false): void {
  const text = textOf(node)
  const readParts = (within: typeof names) => { ts.forEachChild(node, (part) => read(part, file, within, isAsked)) }
  const inside = (name: string) => NOT_READ.test(name) ? undefined : names && [name, ...names]
  if (text !== undefined) {
    if (isAsked || names) texts.push({ text, file, names, isAsked })
  } else if (ts.isTypeNode(node) || ts.isImportDeclaration(node)) return
  else if (ts.isCallExpression(node) || ts.isNewExpression(node)) {
    const called = nameOf(node.expression)
    read(node.expression, file, names)
    node.arguments?.forEach((part, index) => read(part, file, inside(called) && [], !index && TRANSLATES.includes(called)))
  } else if (isAsked && ts.isConditionalExpression(node)) {
    for (const part of [node.whenTrue, node.whenFalse]) read(part, file, names, true)
  } else if (isAsked && ts.isElementAccessExpression(node)) read(node.expression, file, names, true)
  else if (isAsked && nameOf(node)) handedOn.add(nameOf(node))
  else if (ts.isPropertyAssignment(node) || ts.isVariableDeclaration(node) || ts.isBindingElement(node)) {
    const name = nameOf(node.name)
    readParts(inside(name))
    if (name === 'es' && node.initializer && ts.isObjectLiteralExpression(node.initializer)) {
      for (const { name: key } of node.initializer.properties) if (key) ownSpanish.add(nameOf(key))
    }
  } else if (ts.isFunctionLike(node)) readParts(node.name && NOT_READ.test(nameOf(node.name)) ? undefined : [])
  else readParts(ts.isThrowStatement(node) || ts.isBinaryExpression(node) && /^[!=]==$/.test(ts.tokenToString(node.operatorToken.kind)!) ? undefined : names)
}

function missingTexts() {
  const known = ['es', 'es-term'].flatMap((language) =>
    Object.keys(JSON.parse(readFileSync(`src/core/texts/${language}.json`, 'utf8')) as object))
  for (const path of readdirSync('src', { recursive: true, encoding: 'utf8' })) {
    const file = path.replaceAll(sep, '/')
    if (!/\.(vue|ts)$/.test(file) || /\.(test|d)\.ts$/.test(file)) continue
    read(ts.createSourceFile(file, scriptOf(file), ts.ScriptTarget.Latest), file, [])
  }
  const asked = texts.filter(({ isAsked }) => isAsked).map(({ text }) => text)
    .concat(Object.values(OV_CONSTANTS.PAGE_TITLES).filter(({ translated }) => translated !== false)
      .flatMap(({ title, editions }) => [title, ...Object.values(editions ?? {})]))
  // These texts may be parts of longer ones in `es.json`, so a partial match is enough.
  const handed = texts.filter(({ text, file, names }) => names && !NOT_SHOWN.test(file)
    && (SENTENCE.test(text) || LABEL.test(text) && names.some((name) => handedOn.has(name)))).map(({ text }) => text)
  const all = known.join('\n')
  return [...new Set([...asked.filter((text) => !known.includes(text)), ...handed.filter((text) => !all.includes(text))])]
    .filter((text) => /[a-z]/i.test(text) && !ownSpanish.has(text)).sort()
}

const missing = missingTexts()
if (missing.length) process.exitCode = 1
console.log(missing.length ? `${missing.join('\n')}\n\n${missing.length} texts have no Spanish yet.` : 'Every text has its Spanish.')
