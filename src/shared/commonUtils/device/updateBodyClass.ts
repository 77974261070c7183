/** Keeps the page from scrolling while something lies over it. */
export function updateBodyClass(on: boolean) { document.body.classList.toggle('modal-open-overflow', on) }
