import { identity } from '#/device/identity';
import { detectBrowserName } from '#/device/identity/describeBrowser';

const { platform, device, userAgent } = identity;

/** The application on a phone or tablet, or its page in such a device's browser. */
export const isMobileOs = platform !== 'web' || device.kind === 'phone' || device.kind === 'tablet';
export const isDesktopMac = !isMobileOs && device.os === 'macOS';
/** Computers for which there is a WhatsApp application. */
export const isDesktopWithWhatsAppApp = isDesktopMac || (!isMobileOs && device.os === 'Windows');
/** Null on phones. */
export const browserName = detectBrowserName(userAgent);
