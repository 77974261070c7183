/** The mouse wheel would change a focused number field, so the field loses the focus and the page scrolls. */
export const scrollPastNumbers = () => addEventListener('wheel', ({ target }) => {
  if (target instanceof HTMLInputElement && target.type === 'number') target.blur()
}, { capture: true, passive: true })
