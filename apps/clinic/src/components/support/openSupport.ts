import { isolateLtr } from '@quorvelane/domain/arabic';
import { links } from '#/device/links';
import { SUPPORT_EMAIL } from '#/library/environment/buildSettings';
import { showToast } from '../toast';

/** Opens a way to the support; a device without an application for it is told where to write. */
export const openSupport = async (address = `mailto:${SUPPORT_EMAIL}`) => {
  try {
    await links.open(address);
  } catch {
    const text = `تعذّر فتح التطبيق المناسب. يمكنك مراسلتنا على ${isolateLtr(SUPPORT_EMAIL)}`;
    showToast({ id: 'support-not-opened', text, tone: 'error' });
  }
};
