/** What the dialog about one portal shows. */
export interface PortalNotice {
  heading: string
  subheading?: string
  text: string[]
  confirmText: string
  confirm(): void
  /** Its button shows only while there is live chat. */
  closeText: string
  close(): void
}
