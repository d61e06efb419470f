import { isolateLtr } from '../../utils/isolateLtr';

/** Within an Arabic sentence. */
export const formatInviteCode = (code: string) => isolateLtr(code);
