import { identity } from '#/device/identity';

const { platform, device } = identity;

/** The application on a phone or tablet, or its page in such a device's browser. */
export const isMobileOs = platform !== 'web' || device.kind === 'phone' || device.kind === 'tablet';
export const isDesktopMac = !isMobileOs && device.os === 'macOS';
/** Computers for which there is a WhatsApp application. */
export const isDesktopWithWhatsAppApp = isDesktopMac || (!isMobileOs && device.os === 'Windows');
