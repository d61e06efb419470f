import { persistedDevice$ } from '../storage/persisted';

/** Of the device: it stays away for whoever signs in next, too. */
export const installBannerDismissal$ = persistedDevice$('installBanner.dismissal', { dismissed: false });

export const dismissInstallBanner = () => installBannerDismissal$.dismissed.set(true);
