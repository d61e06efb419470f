/*
 * Keeps one WebSocket joined to the helpdesk for as long as it is wanted. `start` runs `connect`,
 * which fetches a session, opens a socket and sends the join; from then on `beat` watches for
 * silence and `take` sorts the incoming frames. A loss goes through `lose`, which cleans up and
 * plans the next `connect`, while a refusal or a missing session ends the cycle until `start` is
 * called again. The closure's variables are shared by all these steps, so each asynchronous step
 * first checks that it still belongs to the current attempt.
 */
import type { SupportSession } from '../session/sessionGuard';
import { withoutEndSlashes } from '../session/withoutEndSlashes';

export const PING_INTERVAL_MS = 10_000;
/**
 * Silence is checked only when a ping is due. If nothing arrives after the opening, the checks at
 * 10 and 20 seconds pass and the one at 30 seconds gives up.
 */
export const STALE_AFTER_MS = 25_000;
export const RECONNECT_BASE_MS = 1_000;
/**
 * The cap applies before the jitter, so a pause can reach 72,000 ms.
 */
export const RECONNECT_MAX_MS = 60_000;

/** Something that happened at the helpdesk. */
export type SupportRealtimeEvent = { event: string; data?: unknown };

type Timers = {
  setTimer(callback: () => void, ms: number): unknown;
  clearTimer(timer: unknown): void;
  now(): number;
};

type Options = {
  /**
   * Null means that there is nobody to connect: the connection stops and doesn't try again by
   * itself.
   */
  getSession: () => Promise<SupportSession | null>;
  createWebSocket: (url: string) => WebSocket;
  onEvent: (event: SupportRealtimeEvent) => void;
  /** Called when the helpdesk has accepted the session. */
  onConnected?: () => void;
  onDisconnected?: () => void;
  /** Called when the helpdesk refuses the session. */
  onRejected?: (session: SupportSession) => void;
  timers?: Timers;
  random?: () => number;
};

export type SupportRealtime = { start(): void; stop(): void; isConnected(): boolean };

const platformTimers: Timers = {
  setTimer: (callback, ms) => setTimeout(callback, ms),
  clearTimer: (timer) => clearTimeout(timer as ReturnType<typeof setTimeout>),
  now: () => Date.now(),
};

/**
 * Only the leading `http` is replaced, so `https` becomes `wss` and encryption is kept.
 */
export const widgetSocketUrl = (baseUrl: string) => `${withoutEndSlashes(baseUrl).replace(/^http/, 'ws')}/widget/ws`;

/** Exponential backoff with jitter, so that not all devices reconnect at once after an outage. */
export const reconnectDelayMs = (attempt: number, random: () => number) =>
  Math.round(Math.min(RECONNECT_BASE_MS * 2 ** attempt, RECONNECT_MAX_MS) * (0.8 + 0.4 * random()));

type Frame = { type: string; data?: unknown };

/**
 * Gives undefined for binary data, broken JSON and frames without a type, so that one bad frame
 * doesn't disturb the connection. The `?.` covers the valid JSON text `null`.
 */
const readFrame = (text: unknown): Frame | undefined => {
  if (typeof text !== 'string') return undefined;
  try {
    const frame = JSON.parse(text);
    return typeof frame?.type === 'string' && frame.type !== '' ? frame : undefined;
  } catch {
    return undefined;
  }
};

/**
 * A connection to the helpdesk that reconnects by itself. Each attempt has a number (`connection`), by which events of
 * former sockets and timers are ignored.
 */
export const createSupportRealtime = ({
  getSession,
  createWebSocket,
  onEvent,
  onConnected,
  onDisconnected,
  onRejected,
  timers = platformTimers,
  random = Math.random,
}: Options): SupportRealtime => {
  let isRunning = false;
  let isJoined = false;
  // Counts the pauses since the last accepted session, not since the last opened socket.
  let attempt = 0;
  let connection = 0;
  let socket: WebSocket | undefined;
  let reconnectTimer: unknown;
  let heartbeatTimer: unknown;
  let lastActivity = 0;

  const cancelTimers = () => {
    timers.clearTimer(reconnectTimer);
    timers.clearTimer(heartbeatTimer);
  };

  // The handlers go first: `connection` stays the same until the next `connect`, so a late close
  // event would otherwise pass the check in `lose` and plan a second reconnect.
  const tearDown = () => {
    const old = socket;
    socket = undefined;
    if (!old) return;
    old.onopen = old.onmessage = old.onclose = old.onerror = null;
    try {
      old.close();
    } catch {
      // Its handlers are detached, so it can deliver nothing more either way.
    }
  };

  // Reports a disconnection only if a connection was reported before, and only once.
  const leave = () => {
    if (!isJoined) return;
    isJoined = false;
    onDisconnected?.();
  };

  const end = () => {
    isRunning = false;
    // Voids a session request that is still under way, which no timer or socket could cancel.
    connection += 1;
    cancelTimers();
    tearDown();
  };

  const scheduleReconnect = () => {
    if (!isRunning) return;
    const delay = reconnectDelayMs(attempt, random);
    attempt += 1;
    reconnectTimer = timers.setTimer(connect, delay);
  };

  // `leave` comes before the planning, so if `onDisconnected` stops the connection,
  // `scheduleReconnect` finds it stopped and does nothing.
  const lose = (own: number) => {
    if (own !== connection) return;
    cancelTimers();
    tearDown();
    leave();
    scheduleReconnect();
  };

  // Each beat plans the next one only after its ping was sent, so a lost connection leaves no beat
  // behind.
  const beat = (own: number, opened: WebSocket) => {
    heartbeatTimer = timers.setTimer(() => {
      if (own !== connection) return;
      if (timers.now() - lastActivity > STALE_AFTER_MS) return lose(own);
      try {
        opened.send(JSON.stringify({ type: 'ping' }));
      } catch {
        return lose(own);
      }
      beat(own, opened);
    }, PING_INTERVAL_MS);
  };

  const take = (frame: Frame, session: SupportSession) => {
    if (frame.type === 'joined') {
      if (isJoined) return;
      isJoined = true;
      // Reset here and not on opening, so that a helpdesk that opens sockets but never accepts the
      // session still gets growing pauses.
      attempt = 0;
      onConnected?.();
    } else if (frame.type === 'error') {
      if (isJoined) return;
      // Ends before telling, so that `onRejected` may call `start` again. `leave` isn't needed,
      // because nothing was joined.
      end();
      onRejected?.(session);
    } else if (frame.type !== 'pong') {
      onEvent({ event: frame.type, data: frame.data });
    }
  };

  const connect = async () => {
    connection += 1;
    const own = connection;
    const session = await getSession();
    // While the session was awaited, `stop` may have been called, and `start` after it. The number
    // tells such a newer attempt from this one.
    if (!isRunning || own !== connection) return;
    if (!session) {
      // Without this a later `start` would take the connection for running and do nothing.
      isRunning = false;
      return;
    }
    let opened: WebSocket;
    try {
      opened = createWebSocket(widgetSocketUrl(session.baseUrl));
    } catch {
      // The constructor throws for an address it can't use. No socket exists then, so no close
      // event would bring the next attempt.
      scheduleReconnect();
      return;
    }
    socket = opened;
    lastActivity = timers.now();
    opened.onopen = () => {
      if (own !== connection) return;
      lastActivity = timers.now();
      const { sessionToken: token, inboxId } = session;
      opened.send(JSON.stringify({ type: 'join', token, data: { inbox_id: inboxId } }));
      beat(own, opened);
    };
    opened.onmessage = ({ data }) => {
      if (own !== connection) return;
      lastActivity = timers.now();
      const frame = readFrame(data);
      if (frame) take(frame, session);
    };
    opened.onclose = () => lose(own);
    opened.onerror = () => lose(own);
  };

  return {
    start: () => {
      if (isRunning) return;
      isRunning = true;
      attempt = 0;
      void connect();
    },
    stop: () => {
      // Ends first, so that `onDisconnected` already finds the connection stopped.
      end();
      leave();
    },
    isConnected: () => isJoined,
  };
};
