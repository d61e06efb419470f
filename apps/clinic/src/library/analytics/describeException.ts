const MAX_FRAMES = 50;

/** A stack frame: "at save (https://app/entry.js:1:200)" in V8 and Hermes, else "save@https://app/entry.js:1:200". */
const FRAME = /^\s*(?:at (?:(.+?) \()?|(.*?)@)(?:address at )?([^()\s]+):(\d+):(\d+)\)?$/;
/** The file name of a script. Nothing else of an address is reported: it may say which patient was on the screen. */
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
 * Reports an error's type and stack. Its own message stays on the device: it may quote what somebody typed or what a
 * row holds. The text of the log line, which is ours, stands in for it.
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
