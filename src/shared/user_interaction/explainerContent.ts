export interface ExplainerButton {
  text: string
  /** Names the button in analytics, untranslated. */
  mixpanelText: string
  onClick: () => void
}

/** Texts of a dialog that introduces a part of the app. Its controller returns them as `content`. */
export interface ExplainerContent<Body> {
  heading: { text: string, mixpanelText: string, image?: string }
  body: Body
  /** The main button. Without it, `dismissButton` takes its place. */
  closeButton?: ExplainerButton
  dismissButton?: ExplainerButton
  onCrossClick?: () => void
}

/** One thing that members find in the introduced part of the app. */
export interface ExplainerPoint { title: string, text?: string, image?: string }
