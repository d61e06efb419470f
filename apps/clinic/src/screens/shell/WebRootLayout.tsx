import { useReportWebOtaBoot } from '#/library/installOrUpdate/web/webOta';
import { RootLayout } from './RootLayout';

/** The root of the page. In browsers it also starts the service worker; phones have none. */
export function WebRootLayout() {
  useReportWebOtaBoot();
  return <RootLayout />;
}
