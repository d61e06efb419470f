/** "app" opens a chat in the installed application, "web" in the browser. */
export type WhatsAppMethod = 'app' | 'web';

export const WHATSAPP_METHOD_ORDER: readonly WhatsAppMethod[] = ['app', 'web'];
export const WHATSAPP_METHOD_LABELS: Readonly<Record<WhatsAppMethod, { title: string; description: string }>> = {
  app: { title: 'تطبيق واتساب', description: 'فتح الروابط في تطبيق واتساب المثبَّت على الجهاز.' },
  web: { title: 'واتساب ويب', description: 'فتح الروابط في واتساب ويب داخل المتصفّح.' },
};

type Device = { isMobileOs: boolean; isDesktopWithApp: boolean };

/**
 * The list is never empty. A phone or tablet gets only the app, and a computer without it only the
 * browser.
 */
export const computeAvailableWhatsAppMethods = ({ isMobileOs, isDesktopWithApp }: Device): WhatsAppMethod[] => {
  if (isMobileOs) return ['app'];
  return isDesktopWithApp ? ['app', 'web'] : ['web'];
};

type Choice = { available: readonly WhatsAppMethod[]; stored: WhatsAppMethod | null; preferWeb: boolean };

/**
 * A stored choice wins only if this device offers it: with `['app']` available, a stored `web` is
 * passed over and `app` is returned, even when the browser is preferred.
 */
export const resolveWhatsAppMethod = ({ available, stored, preferWeb }: Choice): WhatsAppMethod => {
  if (stored && available.includes(stored)) return stored;
  if (preferWeb && available.includes('web')) return 'web';
  // The final `web` is reached only with an empty list, so that callers get a method in any case.
  return available.includes('app') ? 'app' : (available[0] ?? 'web');
};
