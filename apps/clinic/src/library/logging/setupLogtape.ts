import { configureSync, getConsoleSink, getTextFormatter } from '@logtape/logtape';
import { LOG_CATEGORY } from './createLogger';

/** The stack with the error's message in front, which only Chromium puts there itself. */
const describeError = (error: Error) => {
  const { message, stack = '' } = error;
  return message && stack.includes(message) ? stack : `${error}\n${stack}`;
};

const describe = (value: unknown) => {
  if (value instanceof Error) return describeError(value);
  if (typeof value === 'string') return value;
  try {
    return JSON.stringify(value);
  } catch {
    return String(value);
  }
};

const formatter = getTextFormatter({
  value: describe,
  format: ({ timestamp, level, category, message, record }) => {
    const extra = Array.isArray(record.properties.extra) ? record.properties.extra : [];
    return [timestamp, level, `${category}:`, message, ...extra.map(describe)].join(' ');
  },
});

/** Logging works as soon as this is called; what is logged before is lost. */
export const setupLogtape = async () => {
  configureSync({
    reset: true,
    sinks: { console: getConsoleSink({ formatter }) },
    loggers: [
      { category: ['logtape', 'meta'], lowestLevel: 'warning', sinks: ['console'] },
      { category: [LOG_CATEGORY], lowestLevel: 'debug', sinks: ['console'] },
    ],
  });
};
