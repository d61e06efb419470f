/*
 * Runs the inline script of the native captcha page in a separate context and checks that the
 * function named in `data-callback` hands a token to `postMessage`.
 */
import { runInNewContext } from 'node:vm';
import { expect, it, vi } from 'vitest';
import { Captcha } from './index.tsx';

vi.mock('react-native-webview', () => ({ WebView: () => null }));

it('gives the window of a phone’s widget the function that takes its tokens', () => {
  const { html } = Captcha({ siteKey: 'key', origin: 'https://clinic.test', onToken: () => {} }).props.source;
  const postMessage = vi.fn();
  const page: Record<string, unknown> = { ReactNativeWebView: { postMessage } };
  // Matches just the script tag without attributes, so the widget's loader is not run.
  runInNewContext(/<script>(.*)<\/script>/s.exec(html)?.[1] ?? '', page);
  const name = /data-callback="(\w+)"/.exec(html)?.[1] ?? '';
  (page[name] as (token: string) => void)('token');
  expect(postMessage).toHaveBeenCalledExactlyOnceWith('token');
});
