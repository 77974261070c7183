/** The wheel would change the number that has the focus. It leaves the field instead, and the page scrolls on. */
export const scrollPastNumbers = () => addEventListener('wheel', ({ target }) => {
  if (target instanceof HTMLInputElement && target.type === 'number') target.blur()
}, { capture: true, passive: true })
