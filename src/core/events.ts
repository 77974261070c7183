/** Events that several areas share. */
declare module './orvia' {
  interface AppEvents {
    languageChanged: [code: string]
    isLoggedIn: [signedIn: boolean]
    showHideMenu: [hidden: boolean]
    /** True while a dialog or toast keeps the next one waiting. */
    waitForAnotherModal: [waiting: boolean]
    newChallengeCompleted: []
    [flag: `flag:${string}`]: [value: boolean | number | string | null]
  }
}
export {}
