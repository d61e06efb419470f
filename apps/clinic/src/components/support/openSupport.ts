import { isolateLtr } from '@quorvelane/domain/arabic';
import { links } from '#/device/links';
import { SUPPORT_EMAIL } from '#/library/environment/buildSettings';
import { showToast } from '../toast';

/** Opens a chat or an e-mail to the support; without an application for that, a toast shows the e-mail address. */
export const openSupport = async (address = `mailto:${SUPPORT_EMAIL}`) => {
  try {
    await links.open(address);
  } catch {
    const text = `تعذّر فتح التطبيق المناسب. يمكنك مراسلتنا على ${isolateLtr(SUPPORT_EMAIL)}`;
    showToast({ id: 'support-not-opened', text, tone: 'error' });
  }
};
