export interface ExplainerButton {
  text: string
  /** Names the button in analytics, untranslated. */
  mixpanelText: string
  onClick: () => void
}

/** What introduces a part of the app. Controllers of such dialogs return it as `content`. */
export interface ExplainerContent<Body> {
  heading: { text: string, mixpanelText: string, image?: string }
  body: Body
  /** The main button; without it the other one takes its place. */
  closeButton?: ExplainerButton
  dismissButton?: ExplainerButton
  onCrossClick?: () => void
}

/** One thing that members find there. */
export interface ExplainerPoint { title: string, text?: string, image?: string }
