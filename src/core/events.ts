/** Events that several rooms raise or hear. */
declare module './orvia' {
  interface AppEvents {
    /** The new language code. */
    languageChanged: [code: string]
    /** True at sign-in, false at sign-out. */
    isLoggedIn: [signedIn: boolean]
    /** True hides the menu. */
    showHideMenu: [hidden: boolean]
    /** A dialog or toast is in the way of the next one. */
    waitForAnotherModal: [waiting: boolean]
    newChallengeCompleted: []
    /** A flag was evaluated. */
    [flag: `flag:${string}`]: [value: boolean | number | string | null]
  }
}
export {}
