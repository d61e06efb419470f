import { WebView } from 'react-native-webview';
import type { CaptchaProps } from './CaptchaProps';

const HEIGHT = 80;

/** The widget looks for `deliver` on the window, where a constant would not be. */
const page = (siteKey: string) => `<!doctype html>
<meta name="viewport" content="width=device-width, initial-scale=1">
<script src="https://challenges.cloudflare.com/turnstile/v0/api.js" async defer></script>
<body style="margin:0;background:transparent">
<div class="cf-turnstile" data-sitekey="${encodeURIComponent(siteKey)}" data-language="ar" data-refresh-expired="auto"
  data-callback="deliver"></div>
<script>function deliver(token) { ReactNativeWebView.postMessage(token) }</script>`;

/** Shows a captcha widget on the sign-in screens. */
export const Captcha = ({ siteKey, origin, onToken }: CaptchaProps) => (
  <WebView
    source={{ html: page(siteKey), baseUrl: origin }}
    originWhitelist={['*']}
    style={{ height: HEIGHT, backgroundColor: 'transparent' }}
    onMessage={({ nativeEvent }) => onToken(nativeEvent.data)}
  />
);
