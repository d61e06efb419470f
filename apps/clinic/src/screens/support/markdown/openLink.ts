/*
 * Takes an address from a message through classification, a question for external hosts, and the
 * device's opener. Refusals and failures end in the log, so a caller has nothing to catch.
 */
import { links } from '#/device/links';
import { confirmAsync } from '#/library/confirmAsync';
import { createLogger } from '#/library/logging/createLogger';
import { classifyLinkUrl } from './links';

const logger = createLogger('support.markdown');

/** Opens a link of a message, which anybody may have written. */
export const openLink = async (address: string) => {
  const link = classifyLinkUrl(address);
  if (!link) {
    logger.warn('Refused to open an unsafe link from a support message');
    return;
  }
  const { url, kind, host } = link;
  try {
    const isWanted =
      kind === 'trusted' ||
      (await confirmAsync({
        title: 'فتح رابط خارجي؟',
        message: `يقود هذا الرابط إلى موقع خارج كورفيلان:\n\n${host}\n\nافتحه فقط إن كنت تثق بهذا الموقع.`,
        confirmLabel: 'فتح الرابط',
      }));
    // Opens the `url` from the classification, without hidden characters, and not the raw
    // `address`.
    if (isWanted) await links.open(url);
  } catch (error) {
    logger.warn('Could not open a support link', error);
  }
};
