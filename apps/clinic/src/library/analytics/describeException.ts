const MAX_FRAMES = 50;

/** "at save (https://app/entry.js:1:200)" of V8 and Hermes, "save@https://app/entry.js:1:200" of the others. */
const FRAME = /^\s*(?:at (?:(.+?) \()?|(.*?)@)(?:address at )?([^()\s]+):(\d+):(\d+)\)?$/;
/** Only a script's own name: any other address may say which patient was on the screen. */
const SCRIPT = /[\w.-]+\.(?:js|bundle)(?=\?|$)/;

const readFrames = (stack: string) =>
  stack
    .split('\n')
    .flatMap((line) => {
      const [, named, before, address = '', lineno, colno] = FRAME.exec(line) ?? [];
      if (!lineno) return [];
      return {
        platform: 'web:javascript',
        function: named || before || '?',
        filename: SCRIPT.exec(address)?.[0] ?? '?',
        lineno: Number(lineno),
        colno: Number(colno),
        in_app: true,
      };
    })
    .slice(0, MAX_FRAMES);

type About = { scope: string; message: string; componentStack?: string | null };

/**
 * What kind of error it was, and where. Its own message stays on the device: it may quote what somebody typed or what
 * a row holds. The words of the log line, which are ours, stand in for it.
 */
export const describeException = (error: Error, { scope, message, componentStack }: About) => ({
  scope,
  message,
  componentStack:
    componentStack &&
    readFrames(componentStack)
      .map((frame) => `${frame.function} (${frame.filename}:${frame.lineno}:${frame.colno})`)
      .join('\n'),
  $exception_list: [
    {
      type: error.name,
      value: message,
      mechanism: { handled: true, synthetic: false },
      stacktrace: { type: 'raw', frames: readFrames((error.stack ?? '').replace(error.message, '')) },
    },
  ],
});
