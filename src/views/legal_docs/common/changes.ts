// What is new in the latest versions, for the screen that asks members to accept them.
export const termsChanges = [
  'You get to know of changes at least 30 days before they apply, with a summary like this one.',
  'A new section says [[terms_conditions#connected-health-apps-and-devices]]what happens when you connect health apps and devices[[end]].',
]
export const privacyChanges = [
  'You can get a copy of all your data, have it corrected and have it deleted. [[privacy_policy#your-choices]]We answer within 30 days.[[end]]',
  'We say more clearly [[privacy_policy#how-we-may-disclose-data]]what companies that work for us may see[[end]].',
]
