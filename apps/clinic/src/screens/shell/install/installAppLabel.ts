/**
 * Shared by the rail's button and the profile menu's entry.
 */
export const INSTALL_APP_LABEL = 'تثبيت التطبيق';
