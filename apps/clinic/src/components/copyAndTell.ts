import { copyToClipboard } from '../device/clipboard';
import { showToast } from './toast';

/** Copies a text and confirms it in a toast, as for an entry of a menu, which closes. */
export const copyAndTell = async (text: string, { id, done, failed }: { id: string; done: string; failed: string }) => {
  const isCopied = text !== '' && (await copyToClipboard(text).catch(() => false));
  showToast({ id, text: isCopied ? done : failed, tone: isCopied ? 'success' : 'error' });
};
