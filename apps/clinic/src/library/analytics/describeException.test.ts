/*
 * Feeds `describeException` an error whose message, stack and component stack carry a name, a
 * number and patient addresses, then checks which parts survive.
 */
import { expect, it } from 'vitest';
import { describeException } from './describeException';

it('reports an error’s type and stack, but not its message', () => {
  const error = new TypeError('"سامر الحلبي\n0944123456" is not valid JSON');
  error.stack = `TypeError: ${error.message}
    at save (https://app.clinic.example/_expo/entry.js?patient=7:12:340)
    at https://app.clinic.example/patients/7:1:2
load@https://app.clinic.example/entry.js:5:6
    at run (address at index.android.bundle:1:700)`;
  // The line `at View` has no address, so `FRAME` doesn't match it and it is dropped.
  const componentStack = '\n    at Patient (https://app.clinic.example/_expo/entry.js:1:2)\n    at View';
  const report = describeException(error, { scope: 'patients', message: 'The patient was not saved', componentStack });
  expect(report.componentStack).toBe('Patient (entry.js:1:2)');
  // The second frame keeps its position, but its address ends in no script name, so the file
  // becomes `?`.
  expect(report.$exception_list[0]).toMatchObject({
    type: 'TypeError',
    value: 'The patient was not saved',
    stacktrace: {
      frames: [
        { function: 'save', filename: 'entry.js', lineno: 12, colno: 340 },
        { function: '?', filename: '?', lineno: 1 },
        { function: 'load', filename: 'entry.js', lineno: 5 },
        { function: 'run', filename: 'index.android.bundle', colno: 700 },
      ],
    },
  });
  // Searching the whole serialised report also catches a leak through a field added later.
  expect(JSON.stringify(report)).not.toMatch(/سامر|0944|patient=|\/patients/);
});
