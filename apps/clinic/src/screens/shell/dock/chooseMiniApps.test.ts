import { expect, it } from 'vitest';
import { chooseMiniApps } from './chooseMiniApps';

it.each([
  ['appointments', true, true, ['tasks', 'patients', 'ai-chat']],
  ['appointments', true, false, ['tasks', 'patients']],
  ['appointments', false, true, ['ai-chat']],
  ['patients', true, true, ['ai-chat']],
  ['patients', true, false, []],
  [null, true, true, []],
])('beside the tab %s (calendar: %s, chat: %s), shows %j', (activeTab, seesCalendar, hasAiChat, expected) => {
  expect(chooseMiniApps({ activeTab, seesCalendar, hasAiChat })).toEqual(expected);
});
