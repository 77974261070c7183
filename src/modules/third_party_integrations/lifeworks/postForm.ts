/** Sends a form as a page does. It also runs in other pages, by its source, so it uses nothing from outside itself. */
export function postForm(address: string, fields: Record<string, string>) {
  const form = document.createElement('form')
  Object.assign(form, { method: 'post', action: address, autocomplete: 'off', hidden: true })
  for (const [name, value] of Object.entries(fields)) {
    form.append(Object.assign(document.createElement('input'), { type: 'hidden', name, value }))
  }
  document.body.append(form)
  form.submit()
}
