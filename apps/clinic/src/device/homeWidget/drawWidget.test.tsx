/*
 * Checks, without a phone, what descriptions of a widget become: they go through `drawWidget`,
 * then through the library's own tree builder, and the expectations read the resulting plain
 * objects. One described row serves as content throughout, while the last test looks only at the
 * choice of a size. The direction is switched by overwriting `isRTL` on the shared `I18nManager`,
 * which is put back after each test.
 */
import { I18nManager } from 'react-native';
// @ts-expect-error: its types lie elsewhere
import { buildWidgetTree } from 'react-native-android-widget/lib/module/api/build-widget-tree';
import { afterEach, expect, it } from 'vitest';
import { chooseVariant } from './chooseVariant';
import { drawWidget } from './drawWidget';
import type { WidgetElement } from './HomeWidget';

const { isRTL } = I18nManager;
afterEach(() => Object.assign(I18nManager, { isRTL }));

/**
 * In reading order from the right: bar, time, name. The time is fixed and the name's column grows,
 * so one row covers both ways of treating text that lacks room.
 */
const row: WidgetElement = {
  kind: 'row',
  link: 'quorvelane:///appointments',
  minHeight: 44,
  children: [
    { kind: 'bar', width: 4, height: 30, color: { light: 'rgb(13, 148, 136)', dark: 'rgb(1, 2, 3)' } },
    { kind: 'text', text: '١٠:٣٠ ص', size: 13, color: 'onSurface', isFixed: true },
    { kind: 'column', grows: true, children: [{ kind: 'text', text: 'سامر', size: 15, color: 'onSurface' }] },
  ],
};
type Drawn = { type: string; props: object; children?: Drawn[] };
const build = (scheme: 'light' | 'dark'): Drawn => buildWidgetTree(drawWidget(row, scheme));

/** What the phone draws, from left to right. */
const textsOf = ({ props, children = [] }: Drawn): string[] => [
  ...(Object(props).text ? [Object(props).text] : []),
  ...children.flatMap(textsOf),
];

it.each([
  ['Arabic', true],
  ['English', false],
])('draws rows from the right on a phone in %s', (_, isRTL) => {
  Object.assign(I18nManager, { isRTL });
  // The description has the time first. `drawWidget` reverses it, so the name stands leftmost
  // whatever `isRTL` says.
  expect(textsOf(build('light'))).toEqual(['سامر', '١٠:٣٠ ص']);
});

it('cuts names that are longer than their row, never times, and leads on by a press', () => {
  // The strut is added after the reversal and so comes last.
  const { props, children: [names, time, bar, strut] = [] } = build('light');
  // The label keeps the order of the description, time before name.
  expect(props).toMatchObject({
    clickAction: 'OPEN_URI',
    clickActionData: { uri: 'quorvelane:///appointments' },
    accessibilityLabel: '١٠:٣٠ ص، سامر',
  });
  expect(names).toMatchObject({
    props: { weight: 1, width: 0 },
    children: [{ props: { maxLines: 1, truncate: 'END' } }],
  });
  expect(time?.props).toMatchObject({ maxLines: 1, allowFontScaling: false });
  expect(time?.props).not.toHaveProperty('truncate');
  // The alpha comes first: 13, 148, 136 turn into 0d, 94, 88 behind ff.
  expect([bar?.props, strut?.props]).toMatchObject([{ backgroundColor: '#ff0d9488' }, { width: 0, height: 44 }]);
  expect(build('dark').children?.[2]?.props).toMatchObject({ backgroundColor: '#ff010203' });
});

/** Rows that a list had before stay on the phone, with their names, until the widget is drawn with another list. */
it.each<[string, readonly WidgetElement[], number]>([
  ['rows', [{ kind: 'list', children: [row] }], 1],
  ['no rows', [{ kind: 'text', text: 'سجّل الدخول', size: 12, color: 'onSurface' }], 0],
])('draws exactly one list in a widget with %s', (_, children, count) => {
  // Without `fills`, `drawWidget` would add no empty list.
  const whole = drawWidget({ kind: 'column', fills: 'top', children }, 'light');
  const listsIn = ({ type, children = [] }: Drawn): Drawn[][] => [
    ...(type === 'ListWidget' ? [children] : []),
    ...children.flatMap(listsIn),
  ];
  expect(listsIn(buildWidgetTree(whole)).map(({ length }) => length)).toEqual([count]);
});

// The variants are 250, 285 and 320 wide. None fits into 200, so the first is taken; 300 still
// holds the second; 400 by 400 holds the third exactly.
it.each([
  [{ width: 200, height: 100 }, 180],
  [{ width: 300, height: 500 }, 320],
  [{ width: 400, height: 400 }, 400],
])('takes the largest picture that fits into %o', (size, height) => {
  const sizes = [180, 320, 400].map((height, index) => ({ size: { width: 250 + 35 * index, height }, content: row }));
  expect(chooseVariant(sizes, size).size.height).toBe(height);
});
