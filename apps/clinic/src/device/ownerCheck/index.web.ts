import type { OwnerCheck } from './OwnerCheck';

/** A page can't ask for the lock of its device. */
export const confirmDeviceOwner: OwnerCheck = async () => 'unavailable';
