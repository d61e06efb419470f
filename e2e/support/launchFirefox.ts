import { firefox } from 'playwright-core';

type Message = { id: number; method: string };
type Transport = { send: (message: Message) => void; onmessage: (answer: object) => void };
type Launcher = { connectToTransport: (transport: Transport, options: object) => Promise<unknown> };

/** What Playwright asks of each Firefox, though only later ones than Debian's know it. */
const UNKNOWN_COMMAND = 'emulation.setMediaFeaturesOverride';

/** Playwright's way to Firefox as people have it, rather than to its own build of one. */
const { _connection: connection } = firefox as unknown as {
  _connection: { toImpl: (type: typeof firefox) => { _bidiFirefox: Launcher } };
};
const launcher = connection.toImpl(firefox)._bidiFirefox;
const connect = launcher.connectToTransport.bind(launcher);
launcher.connectToTransport = (transport, options) => {
  const send = transport.send.bind(transport);
  transport.send = (message) => {
    if (message.method !== UNKNOWN_COMMAND) return send(message);
    queueMicrotask(() => transport.onmessage({ type: 'success', id: message.id, result: {} }));
  };
  return connect(transport, options);
};

/** Playwright sets the value of a field by itself, which React takes for its own doing: this types as a person does. */
const TYPING = `Object.defineProperty(window, '__pw_bidiInsertText', {
  get: () => (text) => void document.execCommand(text ? 'insertText' : 'delete', false, text),
  set: () => {},
});`;

/** What else tells a page that it is under fingers: `hasTouch` alone means nothing to this browser. */
const FINGERS = {
  'dom.w3c_touch_events.enabled': 1,
  'ui.primaryPointerCapabilities': 1,
  'ui.allPointerCapabilities': 1,
};

export const launchFirefox = async (
  folder: string,
  { isMobile: _, ...options }: Parameters<typeof firefox.launchPersistentContext>[1] = {},
) => {
  const context = await firefox.launchPersistentContext(folder, {
    ...options,
    channel: 'moz-firefox',
    firefoxUserPrefs: options.hasTouch ? FINGERS : {},
  });
  await context.addInitScript(TYPING);
  return context;
};
