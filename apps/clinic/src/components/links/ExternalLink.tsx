/*
 * Renders a link whose press opens its address in the in-app browser and logs a failure to do so.
 */
import type { ExternalPathString } from 'expo-router';
import { openInAppBrowser } from '#/device/inAppBrowser';
import { createLogger } from '#/library/logging/createLogger';
import { type LinkProps, LinkWithNativeFeedbackPressable } from './LinkWithNativeFeedbackPressable';

const logger = createLogger('ExternalLink');

/** Opens a page of the website in a browser within the application. */
export const ExternalLink = ({ href, ...props }: Omit<LinkProps, 'href'> & { href: string }) => (
  <LinkWithNativeFeedbackPressable
    href={href as ExternalPathString}
    onPress={(event) => {
      // Keeps the router from following `href` as well, which would open the page a second time.
      event.preventDefault();
      openInAppBrowser(href).catch((error) => logger.error('A page could not be opened', error));
    }}
    {...props}
  />
);
