/**
 * Returns the first item whose field strictly equals the value, else undefined.
 */
export const getSelection = <Item, Field extends keyof Item>(
  field: Field, value: Item[Field], list: Item[],
): Item | undefined => list.find((item) => item[field] === value)
