import { isPageUnsaved, whenPageIsSaved } from '#/library/unsavedInput';
import { showToast } from '../toast';
import { closeLayers } from './useBrowserBack';

/**
 * Prepares for a page that is opened from outside of the application, as from a phone's home screen: waits until
 * unsaved input is saved or discarded, and closes all layers.
 */
export const clearScreens = async () => {
  if (isPageUnsaved())
    showToast({ id: 'page-waits', tone: 'waiting', text: 'ستُفتح الصفحة المطلوبة بعد حفظ ما أدخلته أو إغلاقه' });
  await whenPageIsSaved();
  closeLayers();
};
