import { identity } from '#/device/identity';

const { kind } = identity.device;

/** What somebody holds in the hand, or sits before. */
export const useDeviceKind = () => (kind === 'phone' || kind === 'tablet' ? kind : 'computer');
