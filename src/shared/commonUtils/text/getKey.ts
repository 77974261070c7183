/** The component of a geocoding answer that has the type. */
export const getKey = <Item extends { types: string[] }>(list: Item[], type: string): Item | undefined =>
  list.find(({ types }) => types.includes(type))
