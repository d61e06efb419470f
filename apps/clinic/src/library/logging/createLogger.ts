import { getLogger, type LogLevel } from '@logtape/logtape';

export type AppLogger = {
  log(message: string, ...extra: unknown[]): void;
  warn(message: string, ...extra: unknown[]): void;
  error(message: string, ...extra: unknown[]): void;
};

type About = {
  scope: string;
  message: string;
  /** React's account of where in a screen a component failed. */
  componentStack?: string | null;
};
export type ErrorReporter = (error: Error, about: About) => void | Promise<void>;

export const LOG_CATEGORY = 'quorvelane';

let report: ErrorReporter = () => {};

/** Sets where logged exceptions go besides the console. It isn't imported here, so that the reporter may log too. */
export const reportErrorsTo = (reporter: ErrorReporter) => {
  report = reporter;
};

/** Runs in the background and ignores failures: a failing report must not cause the next one. */
const reportQuietly: ErrorReporter = async (error, about) => {
  try {
    await report(error, about);
  } catch {}
};

const hasComponentStack = (value: unknown): value is Pick<About, 'componentStack'> =>
  typeof value === 'object' && value !== null && 'componentStack' in value;

export const createLogger = (scope: string): AppLogger => {
  const logger = getLogger([LOG_CATEGORY, scope]);
  const write = (level: LogLevel, message: string, extra: unknown[]) =>
    logger.emit({ level, message: [message], rawMessage: message, timestamp: Date.now(), properties: { extra } });
  return {
    log: (message, ...extra) => write('info', message, extra),
    warn: (message, ...extra) => write('warning', message, extra),
    error: (message, ...extra) => {
      write('error', message, extra);
      const exception = extra.find((value) => value instanceof Error);
      if (exception) void reportQuietly(exception, { scope, message, ...extra.find(hasComponentStack) });
    },
  };
};
