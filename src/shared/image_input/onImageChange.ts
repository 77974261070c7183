import { Orvia } from '@/core/orvia'
import '../styles/file_input.css'

/** Hands on what was chosen in a file input, and lets the same file be chosen again. */
export function onImageChange(event: Event, choose: (...files: File[]) => void) {
  const input = event.target as HTMLInputElement
  const files = [...input.files ?? []]
  input.value = ''
  Orvia.services.statusBarService.resetStatusBar()
  if (files.length) choose(...files)
}
