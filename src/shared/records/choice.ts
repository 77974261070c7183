/** One of the server's choices for a field. */
export interface Choice { id: number, display_text: string }
export interface StateOption { value: string, displayText: string }
