/*
 * The page's client of the service worker, which stores the files of the web build. On phones, and in browsers without
 * service workers, every operation answers that there is none.
 */

export const DEFAULT_CHANNEL = 'production';

const ACTIVATION_TIMEOUT_MS = 6_000;
const CHECK_TIMEOUT_MS = 120_000;
const VERSION_STATE_TIMEOUT_MS = 5_000;
const INSTALL_TIMEOUT_MS = 600_000;
const TAKE_OVER_TIMEOUT_MS = 10_000;

/** A build, as the worker describes it. */
export type WebBuild = { buildId?: string; capabilities?: string[] };

export type CheckAnswer = WebBuild & { requestId?: string; ok?: boolean };

/** The newest build that is stored completely. */
export type VersionState = WebBuild & {
  isOfflineReady?: boolean;
  /** Whether none was stored before. */
  isFirst?: boolean;
};

type InstallProgress = { state: 'in_progress' | 'done' | 'error'; loadedBytes: number; totalBytes: number };

type Payloads = {
  CHECK_COMPLETE: CheckAnswer;
  VERSION_STATE: VersionState;
  VERSION_ACTIVATED: WebBuild;
  INSTALL_PROGRESS: InstallProgress;
};
type PayloadOf<Type extends string> = Type extends keyof Payloads ? Payloads[Type] : unknown;

type Message = { type: string; [field: string]: unknown };

export type WebOtaClientOptions = {
  container?: ServiceWorkerContainer;
  scriptUrl?: (channel?: string) => string;
  /** The channel whose worker `register` installs. */
  channel?: string;
  registration?: RegistrationOptions;
};

export type ActivationRequestResult = 'no-service-worker' | 'waiting-worker-activated' | 'active-worker-asked-to-flip';
export type ChannelSwitchResult = 'no-service-worker' | 'unchanged' | 'failed' | 'switched';

export const defaultScriptUrl = (channel?: string): string =>
  !channel || channel === DEFAULT_CHANNEL ? '/sw.js' : `/sw.js?channel=${encodeURIComponent(channel)}`;

const browsersContainer = (): ServiceWorkerContainer | undefined => globalThis.navigator?.serviceWorker;

/** Asks the worker to activate the newest version that it has. */
export const requestActivation = async (container = browsersContainer()): Promise<ActivationRequestResult> => {
  const registration = await container?.getRegistration();
  if (registration?.waiting) {
    registration.waiting.postMessage({ type: 'SKIP_WAITING' });
    return 'waiting-worker-activated';
  }
  const worker = container?.controller ?? registration?.active;
  worker?.postMessage({ type: 'ACTIVATE_LATEST_VERSION' });
  return worker ? 'active-worker-asked-to-flip' : 'no-service-worker';
};

/** Resolves to true on the first "VERSION_ACTIVATED", and to false when none comes in time. */
export const waitForVersionActivated = (wait = ACTIVATION_TIMEOUT_MS): Promise<boolean> =>
  new Promise((resolve) => {
    const container = browsersContainer();
    if (!container) return resolve(false);
    const end = (isActivated: boolean) => {
      clearTimeout(timer);
      container.removeEventListener('message', hear);
      resolve(isActivated);
    };
    const hear = ({ data }: MessageEvent) => data?.type === 'VERSION_ACTIVATED' && end(true);
    const timer = setTimeout(end, wait, false);
    container.addEventListener('message', hear);
  });

/** Resolves to whether the worker is installed in time, and so ready to take over. */
const isInstalled = (worker: ServiceWorker, wait: number) =>
  new Promise<boolean>((resolve) => {
    const end = (isReady: boolean) => {
      clearTimeout(timer);
      worker.removeEventListener('statechange', look);
      resolve(isReady);
    };
    const look = () => {
      if (worker.state === 'installed' || worker.state === 'activated') end(true);
      else if (worker.state === 'redundant') end(false);
    };
    const timer = setTimeout(end, wait, false);
    worker.addEventListener('statechange', look);
    look();
  });

const nextController = (container: ServiceWorkerContainer) =>
  new Promise<void>((resolve) => {
    const end = () => {
      clearTimeout(timer);
      container.removeEventListener('controllerchange', end);
      resolve();
    };
    const timer = setTimeout(end, TAKE_OVER_TIMEOUT_MS);
    container.addEventListener('controllerchange', end);
  });

export const createWebOtaClient = ({
  container = browsersContainer(),
  scriptUrl = defaultScriptUrl,
  channel: ownChannel = DEFAULT_CHANNEL,
  registration: registrationOptions,
}: WebOtaClientOptions = {}) => {
  type Handler = (payload: never, message: Message) => void;
  const handlers = new Map<string, Set<Handler>>();
  let isListening = false;
  let isSwitching = false;

  const listen = () => {
    if (isListening) return;
    isListening = true;
    container?.addEventListener('message', ({ data }: MessageEvent) => {
      if (!data?.type) return;
      for (const type of [data.type, '*']) {
        for (const handle of [...(handlers.get(type) ?? [])]) handle(data.payload as never, data);
      }
    });
  };

  /** Adds a handler for messages of a type; returns its remover. Those for "*" get all messages, after the others. */
  const on = <Type extends string>(
    type: Type,
    handler: (payload: PayloadOf<Type> | undefined, message: Message) => void,
  ): (() => void) => {
    listen();
    const ofType = handlers.get(type) ?? new Set();
    handlers.set(type, ofType.add(handler));
    return () => void ofType.delete(handler);
  };

  /** Resolves to the payload of the next message for which `isMeant` holds; to null when none comes in time. */
  const next = <Type extends keyof Payloads>(
    type: Type,
    wait: number,
    isMeant: (payload: PayloadOf<Type> | undefined) => boolean = () => true,
  ) =>
    new Promise<PayloadOf<Type> | null>((resolve) => {
      const end = (payload: PayloadOf<Type> | null) => {
        clearTimeout(timer);
        stop();
        resolve(payload);
      };
      const stop = on(type, (payload) => isMeant(payload) && end(payload ?? null));
      const timer = setTimeout(end, wait, null);
    });

  const findRegistration = async () => container?.getRegistration().catch(() => undefined);

  /** Has the browser look for a newer worker script. Failures don't matter, since browsers also do so by themselves. */
  const lookForScript = async () => {
    const registration = await findRegistration();
    await registration?.update().catch(() => {});
  };

  /** Sends a message to the worker; false where there are no service workers. */
  const post = (message: Message): boolean => {
    if (container?.controller) container.controller.postMessage(message);
    else void findRegistration().then((registration) => registration?.active?.postMessage(message));
    return container !== undefined;
  };

  return {
    get switchingChannel() {
      return isSwitching;
    },
    scriptUrlFor: (channel?: string) => scriptUrl(channel),
    register: async (): Promise<ServiceWorkerRegistration | null> => {
      listen();
      return (await container?.register(scriptUrl(ownChannel), registrationOptions)) ?? null;
    },
    on,
    post,

    /** The application stays available without a network, also with a version that is about to take over. */
    enable: async () => {
      const registration = await findRegistration();
      const message = { type: 'OFFLINE_MODE_ENABLED' };
      (container?.controller ?? registration?.active)?.postMessage(message);
      registration?.waiting?.postMessage(message);
    },
    disable: () => void post({ type: 'OFFLINE_MODE_DISABLED' }),

    check: (force = false) => {
      post({ type: 'CHECK_FOR_UPDATES', force });
      void lookForScript();
    },
    checkNow: async (wait = CHECK_TIMEOUT_MS): Promise<CheckAnswer | null> => {
      const worker = container?.controller;
      if (!worker) return null;
      const requestId = `${Date.now()}-${Math.random().toString(36).slice(2)}`;
      const answer = next('CHECK_COMPLETE', wait, (payload) => payload?.requestId === requestId);
      worker.postMessage({ type: 'CHECK_FOR_UPDATES', force: true, requestId });
      await lookForScript();
      return answer;
    },

    setCohort: (cohort: string | null) => void post({ type: 'SET_OTA_CONFIG', cohort }),
    appReady: (buildId: string) => void (buildId && post({ type: 'APP_READY', buildId })),

    getVersionState: async (wait = VERSION_STATE_TIMEOUT_MS): Promise<VersionState | null> => {
      const worker = container?.controller;
      if (!worker) return null;
      const answer = next('VERSION_STATE', wait);
      worker.postMessage({ type: 'GET_VERSION_STATE' });
      return answer;
    },

    /** Activates the newest version; resolves to whether that was confirmed in time. Only a reload shows it. */
    applyUpdate: async (wait = ACTIVATION_TIMEOUT_MS): Promise<boolean> => {
      if (!container) return false;
      const answer = next('VERSION_ACTIVATED', wait);
      if ((await requestActivation(container)) === 'no-service-worker') return false;
      return (await answer) !== null;
    },

    /** Lets the worker of another channel take over, once it is installed. */
    switchChannel: async (channel: string, wait = INSTALL_TIMEOUT_MS): Promise<ChannelSwitchResult> => {
      const current = (await findRegistration())?.active?.scriptURL;
      if (!container || !current) return 'no-service-worker';
      const script = scriptUrl(channel);
      if (new URL(script, current).href === current) return 'unchanged';
      isSwitching = true;
      try {
        const { installing, waiting } = await container.register(script, registrationOptions);
        const worker = installing ?? waiting;
        if (!worker || !(await isInstalled(worker, wait))) return 'failed';
        const takeOver = nextController(container);
        worker.postMessage({ type: 'SKIP_WAITING' });
        await takeOver;
        return 'switched';
      } finally {
        isSwitching = false;
      }
    },
  };
};

export type WebOtaClient = ReturnType<typeof createWebOtaClient>;
