/*
 * Decides how chats open on this device and opens them. The available methods are worked out once,
 * when the module loads, while the resolved method is an observable that follows the stored
 * preference.
 */
import { observable } from '@legendapp/state';
import { links } from '#/device/links';
import { isDesktopWithWhatsAppApp, isMobileOs } from '../environment/deviceFacts';
import { DOMAIN } from '../environment/environment';
import { userSetting$ } from '../storage/userSetting';
import { buildWhatsAppUrl, type WhatsAppChat } from './whatsAppChat';
import { computeAvailableWhatsAppMethods, resolveWhatsAppMethod, type WhatsAppMethod } from './whatsAppMethods';

const available = computeAvailableWhatsAppMethods({ isMobileOs, isDesktopWithApp: isDesktopWithWhatsAppApp });
export const getAvailableWhatsAppMethods = () => available;

/** The way that the user chose on this device; null until they were asked. */
export const whatsappOpenMethodPreference$ = userSetting$<WhatsAppMethod | null>('whatsappOpenMethod', null);

/**
 * Reading the preference with `get()` makes this recompute when the user chooses anew. `preferWeb`
 * matters only while no available method is stored.
 */
export const resolvedWhatsAppMethod$ = observable(() =>
  resolveWhatsAppMethod({
    available,
    stored: whatsappOpenMethodPreference$.get(),
    preferWeb: DOMAIN === 'sy',
  }),
);

/**
 * Takes the method from the caller and doesn't consult the resolved one.
 */
export const openWhatsAppWithMethod = (method: WhatsAppMethod, chat: WhatsAppChat) =>
  links.open(buildWhatsAppUrl(method, chat));
