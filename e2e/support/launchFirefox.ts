import { firefox } from 'playwright-core';
import { mendScrolling, mendTaps } from './firefoxFingers.ts';

type Message = { id: number; method: string };
type Answer = {
  type?: string;
  id?: number;
  result?: object;
  method?: string;
  params?: {
    url?: string;
    navigation?: string | null;
    download?: string;
    type?: string;
    level?: string;
    text?: string;
    stackTrace?: object;
    args?: object[];
    request?: object;
  };
};
type Transport = { send: (message: Message) => void; onmessage: (answer: Answer) => void };
type Launcher = { connectToTransport: (transport: Transport, options: object) => Promise<unknown> };

/** Playwright sends this to every Firefox, but only later ones than Debian's know it. */
const UNKNOWN_COMMAND = 'emulation.setMediaFeaturesOverride';

/** Corrects answers that Playwright misunderstands or ignores. */
const putRight = (answer: Answer): Answer => {
  const { method, params } = answer;
  // Downloads come without an id, and logged errors as objects without a text.
  if (params && method?.startsWith('browsingContext.download')) params.download ??= params.url;
  if (params?.args && method === 'log.entryAdded') params.args = [{ type: 'string', value: params.text }];
  // An error without a stack is a report of the browser itself, and no exception.
  if (params?.type === 'javascript' && params.level === 'error' && !params.stackTrace)
    Object.assign(params, { type: 'console', method: 'error', args: [{ type: 'string', value: params.text }] });
  // A phone call leaves the page where it is, but Playwright would wait for a new one.
  if (method === 'browsingContext.navigationStarted' && params?.url?.startsWith('tel:')) {
    const request = { request: params.navigation, url: params.url, method: 'GET', headers: [] };
    return { ...answer, method: 'network.beforeRequestSent', params: { ...params, navigation: null, request } };
  }
  return answer;
};

/** Playwright's connection to Firefox as people have it, rather than to its own build. */
const { _connection: connection } = firefox as unknown as {
  _connection: { toImpl: (type: typeof firefox) => { _bidiFirefox: Launcher } };
};

const launcher = connection.toImpl(firefox)._bidiFirefox;
const connect = launcher.connectToTransport.bind(launcher);
launcher.connectToTransport = (transport, options) => {
  const send = transport.send.bind(transport);
  let receive = transport.onmessage;
  Object.defineProperty(transport, 'onmessage', {
    get: () => receive,
    set: (listener: Transport['onmessage']) => {
      receive = (answer) => listener(putRight(answer));
    },
  });
  transport.send = (message) => {
    if (message.method !== UNKNOWN_COMMAND) return send(message);
    queueMicrotask(() => transport.onmessage({ type: 'success', id: message.id, result: {} }));
  };
  return connect(transport, options);
};

/** Types as a person does. Playwright would set a field's value by script, which React takes for its own change. */
const TYPING = `Object.defineProperty(window, '__pw_bidiInsertText', {
  get: () => (text) => void document.execCommand(text ? 'insertText' : 'delete', false, text),
  set: () => {},
});`;

/** A headless window has neither mouse nor fingers, so pages must be told: 1 is coarse, 2 fine, 4 can hover. */
const pointersOf = (hasTouch = false) => {
  const pointers = hasTouch ? 1 : 2 + 4;
  return {
    'dom.w3c_touch_events.enabled': Number(hasTouch),
    'ui.primaryPointerCapabilities': pointers,
    'ui.allPointerCapabilities': pointers,
  };
};

const PREFERENCES = {
  // Otherwise Firefox asks before each look into the clipboard. It doesn't know the permission that Playwright grants.
  'dom.events.testing.asyncClipboard': true,
  // The list of downloads keeps the focus until a real mouse is pressed, and the page may choose no file meanwhile.
  'browser.download.alwaysOpenPanel': false,
  // Otherwise Firefox scrolls under a finger when a busy page is late to say that it handles the touch.
  'apz.content_response_timeout': 20_000,
};

export const launchFirefox = async (
  folder: string,
  { isMobile: _, ...options }: Parameters<typeof firefox.launchPersistentContext>[1] = {},
) => {
  const context = await firefox.launchPersistentContext(folder, {
    ...options,
    channel: 'moz-firefox',
    // Fingers move over the browser's own window, which has to be as high as the highest page.
    args: ['--remote-allow-system-access'],
    env: { ...process.env, MOZ_HEADLESS_HEIGHT: '1400' },
    firefoxUserPrefs: { ...pointersOf(options.hasTouch), ...PREFERENCES },
  });
  await context.addInitScript(TYPING);
  for (const page of context.pages()) {
    mendTaps(page);
    mendScrolling(page);
  }
  const grant = context.grantPermissions.bind(context);
  context.grantPermissions = (permissions, ...where) =>
    grant(
      permissions.filter((permission) => !permission.startsWith('clipboard')),
      ...where,
    );
  return context;
};
