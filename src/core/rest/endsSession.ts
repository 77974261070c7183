import { OV_CONSTANTS } from '../constants/first'

const { settings: { INVALID_TOKEN, TOKEN_EXPIRED_CODE } } = OV_CONSTANTS

/** Whether the platform has refused a request because the session is over. */
export const endsSession = ({ status }: { status: number }) => [INVALID_TOKEN, TOKEN_EXPIRED_CODE].includes(status)
