import { expect, test } from 'vitest'
import { leadBack, leaveFor, openPage } from '@/core/openPage'
import { registerStates, router } from '@/core/router'
import '@/core/storage/appStorage'
import { levelBefore, readWayBack } from '@/core/wayBack'
import { pastAsker } from './pastAsker'

registerStates(['support', 'health_assessments', 'assessment_detail', 'questionnaire_response', 'dashboard'].map((name) =>
  ({ name, url: `/${name}/?params` })))

test.each([[['support', 'health_assessments'], 'support'], [['health_assessments'], 'dashboard'], [[], 'dashboard']])(
  'opened over %j, the answers lead back to %s', async (pages, target) => {
    const [first = 'assessment_detail', ...more] = [...pages, 'assessment_detail']
    await leaveFor<string>(first)
    for (const page of more) await openPage<string>(page)
    await openPage<string>('questionnaire_response', {}, { replace: true, wayBack: pastAsker() })
    await leadBack('dashboard', {}, { to: levelBefore(readWayBack()) })
    expect(router.globals.current.name).toBe(target)
  })
