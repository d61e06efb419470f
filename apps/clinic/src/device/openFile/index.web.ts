import { abortError } from '#/utils/abortError';
import { download } from '../saveFile/download';
import type { BeginOpeningFile } from './OpenFile';
import { HEAD_BYTES, SHOWN_TYPES, shownTypeOf } from './shownTypeOf';

export type { BeginOpeningFile, FileOpening } from './OpenFile';

/** Browsers on phones often have no viewer for PDF files, and would leave an empty tab. */
const canShow = (type: string | null) =>
  type === 'application/pdf' ? navigator.pdfViewerEnabled : SHOWN_TYPES.includes(type ?? '');

const openTab = () => {
  const tab = globalThis.open('', '_blank');
  if (!tab) return null;
  tab.opener = null;
  const { documentElement, head, body } = tab.document;
  // Without it, a phone draws the page as small as one for computers.
  head.append(Object.assign(tab.document.createElement('meta'), { name: 'viewport', content: 'width=device-width' }));
  documentElement.lang = 'ar';
  documentElement.dir = 'rtl';
  documentElement.style.colorScheme = 'light dark';
  body.style.cssText = 'display: grid; place-items: center; min-height: 90vh; font: 1.25rem system-ui';
  return tab;
};

/** PDF files and pictures get a tab of their own, and all others are saved. */
export const beginOpeningFile: BeginOpeningFile = (mimeType) => {
  const tab = canShow(mimeType) ? openTab() : null;
  return {
    showStatus: (text) => {
      if (tab && !tab.closed) tab.document.body.textContent = text;
    },
    show: async ({ address, name }) => {
      const content = await (await fetch(address)).blob();
      const type = shownTypeOf(new Uint8Array(await content.slice(0, HEAD_BYTES).arrayBuffer()));
      if (tab?.closed) throw abortError('The tab was closed before the file came');
      if (tab && type && canShow(type)) {
        // The address isn't revoked: the tab may be loaded anew.
        tab.location.replace(URL.createObjectURL(content.slice(0, content.size, type)));
        return 'opened';
      }
      tab?.close();
      download(address, name);
      return 'saved';
    },
    giveUp: () => tab?.close(),
  };
};
