/** Gives each item its place as `id`. */
export function addIndexWithEvent<Item extends object>(list: Item[]): (Item & { id: number })[] {
  list.forEach((item, id) => Object.assign(item, { id }))
  return list as (Item & { id: number })[]
}
