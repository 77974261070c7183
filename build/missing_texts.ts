import { readFileSync, readdirSync } from 'node:fs'
import { join } from 'node:path'
import ts from 'typescript'
import { OV_CONSTANTS } from '../src/core/constants/index.ts'

const CALLS = /(?<![\w.])(?:\$t|translate|translateMarkup)\(/g
const EITHER = [ts.SyntaxKind.BarBarToken, ts.SyntaxKind.QuestionQuestionToken]

/** The texts that an argument can come to: `open ? 'Hide' : 'Show'` has two. */
function textsOf(node: ts.Expression): string[] {
  if (ts.isStringLiteralLike(node)) return [node.text]
  if (ts.isParenthesizedExpression(node) || ts.isAsExpression(node)) return textsOf(node.expression)
  if (ts.isConditionalExpression(node)) return [...textsOf(node.whenTrue), ...textsOf(node.whenFalse)]
  if (ts.isBinaryExpression(node) && EITHER.includes(node.operatorToken.kind)) {
    return [...textsOf(node.left), ...textsOf(node.right)]
  }
  // Written over several lines.
  if (ts.isBinaryExpression(node) && node.operatorToken.kind === ts.SyntaxKind.PlusToken) {
    return textsOf(node.left).flatMap((start) => textsOf(node.right).map((end) => start + end))
  }
  return []
}

const firstCall = (node: ts.Node): ts.CallExpression | undefined =>
  ts.isCallExpression(node) && ts.isIdentifier(node.expression) ? node : ts.forEachChild(node, firstCall)

/** Works on templates too: whatever follows the call does not matter. */
const textsIn = (source: string) => [...source.matchAll(CALLS)].flatMap(({ index }) => {
  const text = firstCall(ts.createSourceFile('', source.slice(index, index + 2_000), ts.ScriptTarget.Latest))?.arguments[0]
  return text ? textsOf(text) : []
})

/** Texts of the source that the Spanish file lacks. */
export function missingTexts() {
  const known = JSON.parse(readFileSync('src/core/texts/es.json', 'utf8')) as Record<string, string>
  const found = new Set(Object.values(OV_CONSTANTS.PAGE_TITLES).filter(({ translated }) => translated !== false)
    .flatMap(({ title, editions }) => [title, ...Object.values(editions ?? {})]))
  for (const file of readdirSync('src', { recursive: true, encoding: 'utf8' })) {
    if (!/\.(vue|ts)$/.test(file) || /\.(test|d)\.ts$/.test(file)) continue
    for (const text of textsIn(readFileSync(join('src', file), 'utf8'))) found.add(text)
  }
  return [...found].filter((text) => /[a-z]/i.test(text) && !(text in known)).sort()
}

if (process.argv[1]?.endsWith('missing_texts.ts')) {
  const missing = missingTexts()
  console.log(missing.length ? `${missing.join('\n')}\n\n${missing.length} texts have no Spanish yet.` : 'Every text has its Spanish.')
}
