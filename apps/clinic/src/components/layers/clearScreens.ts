import { isPageUnsaved, whenPageIsSaved } from '#/library/unsavedInput';
import { showToast } from '../toast';
import { closeLayers } from './useBrowserBack';

/**
 * Before a page opens that was asked for outside of the application, as on a phone's home screen: waits until what was
 * typed is saved or given up, and closes what would lie over that page.
 */
export const clearScreens = async () => {
  if (isPageUnsaved())
    showToast({ id: 'page-waits', tone: 'waiting', text: 'ستُفتح الصفحة المطلوبة بعد حفظ ما أدخلته أو إغلاقه' });
  await whenPageIsSaved();
  closeLayers();
};
