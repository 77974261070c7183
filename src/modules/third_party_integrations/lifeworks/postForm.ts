/** Posts a form as a page does. Its source text also runs in other pages, so it uses nothing from outside itself. */
export function postForm(address: string, fields: Record<string, string>) {
  const form = document.createElement('form')
  Object.assign(form, { method: 'post', action: address, autocomplete: 'off', hidden: true })
  for (const [name, value] of Object.entries(fields)) {
    form.append(Object.assign(document.createElement('input'), { type: 'hidden', name, value }))
  }
  document.body.append(form)
  form.submit()
}
