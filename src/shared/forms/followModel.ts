import { nextTick } from 'vue'

/** Sets the control to the model's value: the browser has ticked it already, but the screen may have taken the change back. */
export async function followModel(control: HTMLInputElement, isOn: () => boolean) {
  await nextTick()
  control.checked = isOn()
}
