import { ref } from 'vue'

/** Search text of the open page of samples. */
export const search = ref('')

const plain = (text: string) => text.toLowerCase().replace(/[^a-z0-9]/g, '')

/** Ignores how a name is written: "floating input" finds `<floating-input>`. */
export const isFound = (...texts: string[]) => texts.some((text) => plain(text).includes(plain(search.value)))
