/*
 * Checks what a press does to a bubble that hovering opens: explanations stay, while the mere name
 * of a button goes. Three triggers around the same word run through one test body, and fake timers
 * let each hover take effect without real waiting.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { isMouseDrivenUi$ } from '#/library/theme/scaling';
import { Button, ButtonText } from '../Button';
import { InsightPanel } from '../panels/InsightPanel';
import { HoverOnlyTooltip, TooltipText, WithTooltipEvenIfDisabled } from './Tooltip';

beforeEach(() => {
  vi.useFakeTimers();
  isMouseDrivenUi$.set(true);
});
afterEach(() => act(() => isMouseDrivenUi$.set(false)));

const heading = (
  <InsightPanel title="الزيارات" tooltip="كيف تُحسب">
    {null}
  </InsightPanel>
);
const disabledButton = (
  <WithTooltipEvenIfDisabled isDisabled tooltipContent={() => <TooltipText>لا تملك الصلاحية</TooltipText>}>
    {() => (
      <Button isDisabled>
        <ButtonText>الزيارات</ButtonText>
      </Button>
    )}
  </WithTooltipEvenIfDisabled>
);
const button = (
  <HoverOnlyTooltip label="فتح">
    {(tooltip) => (
      <Button {...tooltip}>
        <ButtonText>الزيارات</ButtonText>
      </Button>
    )}
  </HoverOnlyTooltip>
);

it.each<[string, ReactNode, string | undefined]>([
  ['keeps the explanation of a heading', heading, 'كيف تُحسب'],
  ['keeps why a button is disabled', disabledButton, 'لا تملك الصلاحية'],
  ['closes the name of a button, which would cover what it opens', button, undefined],
])('%s when it is pressed', async (_, explained, text) => {
  render(explained);
  const words = screen.getByText('الزيارات');
  // Undefined while no bubble is drawn, because `?.` turns the null of the query into it.
  const tooltip = () => screen.queryByRole('tooltip')?.textContent;
  fireEvent.pointerOver(words);
  // This press comes before any timer has run, so the name of a button must not appear a moment
  // later either.
  fireEvent.pointerDown(words);
  await act(() => vi.advanceTimersByTimeAsync(1000));
  expect(tooltip()).toBe(text);

  // Hovering anew brings up even the name that the first press kept away, so the last press meets
  // an open bubble in all three cases.
  fireEvent.pointerOut(words);
  fireEvent.pointerOver(words);
  await act(() => vi.advanceTimersByTimeAsync(1000));
  expect(tooltip()).toBeDefined();
  fireEvent.pointerDown(words);
  expect(tooltip()).toBe(text);
});
