import { configConstant } from '@/core/environment'

export const isDemo: boolean = configConstant.APP_ENV.includes('demo')
/** The demonstration build of the default edition. */
export const isZozizDemo: boolean = isDemo && configConstant.APP_THEME === 'default'
