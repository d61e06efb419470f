import { persistedDevice$ } from '../storage/persisted';

/** Kept for the device, not the user: the banner stays away for whoever signs in next, too. */
export const installBannerDismissal$ = persistedDevice$('installBanner.dismissal', { dismissed: false });

export const dismissInstallBanner = () => installBannerDismissal$.dismissed.set(true);
