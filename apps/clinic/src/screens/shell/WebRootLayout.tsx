import { useReportWebOtaBoot } from '#/library/installOrUpdate/web/webOta';
import { RootLayout } from './RootLayout';

/** The page's root: it also starts the service worker. On phones there is none. */
export function WebRootLayout() {
  useReportWebOtaBoot();
  return <RootLayout />;
}
