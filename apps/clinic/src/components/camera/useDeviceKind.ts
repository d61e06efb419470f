import { identity } from '#/device/identity';

const { kind } = identity.device;

/** The kind of this device; whatever is neither a phone nor a tablet counts as a computer. */
export const useDeviceKind = () => (kind === 'phone' || kind === 'tablet' ? kind : 'computer');
