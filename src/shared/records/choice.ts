/** One of the server's choices for a field. */
export interface Choice<Id = number> { id: Id, display_text: string }
export interface StateOption { value: string, displayText: string }
