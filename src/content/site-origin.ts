import { BASE } from '@/core/api/base'

/** What the links begin with that families share. */
export const getSiteOrigin = () => BASE
