/** What a file of samples is called on the page: "finding_care.ts" holds "Finding care". */
export function titleOf(path: string) {
  const name = path.split('/').pop()!.replace(/\.\w+$/, '').replace(/_/g, ' ')
  return name[0]!.toUpperCase() + name.slice(1)
}
