import { nextTick } from 'vue'

/** The browser has ticked the control already. When the screen takes the change back, the control has to follow. */
export async function followModel(control: HTMLInputElement, isOn: () => boolean) {
  await nextTick()
  control.checked = isOn()
}
