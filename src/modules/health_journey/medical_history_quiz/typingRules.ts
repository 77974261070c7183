import type { MedicalHistory } from './medicalHistory'

export const typingRules = ({ rules }: MedicalHistory) => [
  { pattern: rules.allowed_characters_regex, text: rules.allowed_characters_regex_error },
  { pattern: rules.pattern_regex, text: rules.pattern_regex_error },
]
