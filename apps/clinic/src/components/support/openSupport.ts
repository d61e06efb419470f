import { isolateLtr } from '@quorvelane/domain/arabic';
import { links } from '#/device/links';
import { SUPPORT_EMAIL } from '#/library/environment/buildSettings';
import { showToast } from '../toast';
import { supportWays, WHOM_TO_ASK } from './supportWays';

/** Opens an e-mail or a chat to the support. Where that can't be, a toast says whom to ask. */
export const openSupport = async (address = supportWays.at(-1)?.address) => {
  const id = 'support-not-opened';
  if (!address) {
    showToast({ id, text: WHOM_TO_ASK });
    return;
  }
  try {
    await links.open(address);
  } catch {
    const remedy = SUPPORT_EMAIL ? `يمكنك مراسلتنا على ${isolateLtr(SUPPORT_EMAIL)}` : WHOM_TO_ASK;
    showToast({ id, text: `تعذّر فتح التطبيق المناسب. ${remedy}`, tone: 'error' });
  }
};
