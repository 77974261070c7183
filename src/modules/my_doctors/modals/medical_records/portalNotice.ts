export interface PortalNotice {
  heading: string
  subheading?: string
  text: string[]
  confirmText: string
  confirm(): void
  /** Text of the second button, which only shows while there is live chat. */
  closeText: string
  close(): void
}
