import { copyToClipboard } from '../device/clipboard';
import { showToast } from './toast';

/** Copies a text where no button can say that it did, as from a menu that closes. */
export const copyAndTell = async (text: string, { id, done, failed }: { id: string; done: string; failed: string }) => {
  const isCopied = text !== '' && (await copyToClipboard(text).catch(() => false));
  showToast({ id, text: isCopied ? done : failed, tone: isCopied ? 'success' : 'error' });
};
