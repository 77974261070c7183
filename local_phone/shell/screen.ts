/** The phone's own dialogs, over the app. In their shadow root only the app's CSS variables apply. */
const layer = document.createElement('div')
const root = layer.attachShadow({ mode: 'open' })
root.innerHTML = `<style>
  dialog {
    width: min(320px, 100%); padding: 24px; border: 0; border-radius: 24px;
    color: var(--ink); font: var(--type-body); text-align: center; text-wrap: balance;
  }
  dialog::backdrop { background: var(--veil); }
  h2 { margin: 0 0 8px; font: var(--type-heading); }
  p { margin: 0 0 16px; white-space: pre-line; }
  button {
    display: block; width: 100%; min-height: 44px; border: 0; background: none;
    color: var(--action); font: var(--type-label); cursor: pointer;
  }
  iframe { flex: 1; width: 100%; border: 0; }
  .full { width: 100%; height: 100%; max-width: none; max-height: none; padding: 0; border-radius: 0; }
  .full[open] { display: flex; flex-direction: column; }
  .full header {
    display: flex; align-items: center; gap: 12px; padding: 4px 16px;
    background: var(--brand); color: var(--on-brand);
  }
  .full header button { width: auto; color: inherit; }
  .full header span { overflow: hidden; text-overflow: ellipsis; white-space: nowrap; }
</style>`
// Beside the body, not in it, so that replacing the body's content leaves the dialogs alone.
document.documentElement.append(layer)

/**
 * Sets DOM properties, not attributes, so a handler like `onclick` is passed as a function.
 * Strings among the children become text nodes, and markup in them is shown instead of parsed.
 */
export function element<Name extends keyof HTMLElementTagNameMap>(
  name: Name, properties: Partial<HTMLElementTagNameMap[Name]> = {}, ...children: (Node | string)[]
) {
  const made = document.createElement(name)
  Object.assign(made, properties)
  made.append(...children)
  return made
}

/**
 * The dialog has to be in the document first, since `showModal` throws otherwise. It removes
 * itself on closing.
 */
export function show(dialog: HTMLDialogElement) {
  root.append(dialog)
  dialog.addEventListener('close', () => dialog.remove())
  dialog.showModal()
}

/** Opens a dialog with a button for each choice. `answer` resolves to the chosen one, and to the last one after Escape. */
export function question<Choice extends string>(heading: string, text: string, ...choices: Choice[]) {
  const dialog = element('dialog', {}, element('h2', {}, heading), element('p', {}, text))
  // The pressed button's label becomes the dialog's `returnValue`.
  dialog.append(...choices.map((choice) => element('button', { onclick: () => dialog.close(choice) }, choice)))
  const answer = new Promise<Choice>((resolve) => {
    // Escape leaves `returnValue` empty, so the order of the choices matters: with "Allow" and
    // "Deny", Escape means "Deny".
    dialog.addEventListener('close', () => resolve((dialog.returnValue || choices.at(-1)) as Choice))
  })
  show(dialog)
  // `close` lets code outside the dialog answer it, even with a choice that has no button, as
  // `waitForFinger` does with "right".
  return { answer, close: (choice: Choice) => dialog.close(choice) }
}

export const ask = <Choice extends string>(heading: string, text: string, ...choices: Choice[]) =>
  question(heading, text, ...choices).answer
