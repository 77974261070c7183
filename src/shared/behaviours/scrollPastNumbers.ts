/** The mouse wheel would change a focused number field. The field loses the focus instead, and the page scrolls. */
export const scrollPastNumbers = () => addEventListener('wheel', ({ target }) => {
  if (target instanceof HTMLInputElement && target.type === 'number') target.blur()
}, { capture: true, passive: true })
