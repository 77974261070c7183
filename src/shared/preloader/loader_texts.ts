/** What a loader says, one after the other. */
export const LOADER_TEXTS = [
  'One moment please.',
  'Thanks for your patience!',
  "We'll be right back.",
  'Things will be right up!',
  'Sit tight! Good things are coming.',
  "We're pulling everything up for you.",
  "Take a few deep breaths. You've got this!",
  "We're here for you.",
  'Just a second, the information is coming.',
  'We keep your information safe and secure.',
  'Great job taking charge of your health!',
  "Let's put your health in your hands.",
  'You can make healthy changes!',
  'Where are you in your health journey?',
  "We're always here to help with questions.",
  'Hold on tight!',
]
