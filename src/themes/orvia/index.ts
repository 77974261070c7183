import { editions } from '../../core/constants/editions'
import { defineEdition } from '../define_edition'

export const edition = defineEdition('orvia', { APP_PORTAL: 'orvia', CLIENT_NAME: 'Orvia', COPYRIGHT_NAME: editions.MAKER_NAME })
