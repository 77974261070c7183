import { Orvia } from '@/core/orvia'
import { forgetWithMember } from '@/core/storage/forgetWithMember'
import type { Answers } from './quiz'

const KEY = 'quizFormData'
forgetWithMember({ keys: [KEY] })

/** The answers wait while the member is elsewhere. One quiz never gets those of another. */
export const quizStash = {
  keep: (quiz: string, answers: Answers) => Orvia.services.appStorage.set(KEY, { quiz, answers }),
  forget: () => Orvia.services.appStorage.remove(KEY),
  take(quiz: string): Answers | undefined {
    const kept = Orvia.services.appStorage.get<{ quiz: string, answers: Answers }>(KEY)
    quizStash.forget()
    return kept?.quiz === quiz ? kept.answers : undefined
  },
}
