/*
 * Tests rows of pills as a user meets them: scrolling to an active pill, the choice between a
 * modal and an anchored menu, and opening by mouse. The first test supplies sizes and positions
 * itself through a replaced `ResizeObserver`. The others switch on the mouse-driven interface,
 * which is shared state, and switch it off when they finish, so that it doesn't leak into the next
 * test.
 */
import { act, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import User from 'lucide-react-native/icons/user';
import type { Ref } from 'react';
import { TextInput } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { expect, it, onTestFinished, vi } from 'vitest';
import { LocaleProvider } from '#/library/locale/LocaleProvider';
import { isMouseDrivenUi$ } from '#/library/theme/scaling';
import { pause } from '#/utils/pause';
import { windowMetrics } from '#test/windowMetrics';
import { useInitialFocus } from '../layers/initialFocus';
import { ViewportProvider } from '../viewport';
import { QuickActionPills } from './QuickActionPills';
import { QuickFilterPopover } from './QuickFilterPopover';

let tellSizes: (entries: { target: Element }[]) => void;
/**
 * Keeps the callback of the latest observer and reports nothing by itself, so that a test decides
 * when sizes arrive.
 */
class Observer {
  constructor(tell: typeof tellSizes) {
    tellSizes = tell;
  }
  observe() {}
  unobserve() {}
  disconnect() {}
}

const PILLS = ['اليوم', 'هذا الأسبوع', 'هذا الشهر'].map((label) => ({ value: label, label }));

it('scrolls to an active pill that is out of sight, but not back to it after another was pressed', async () => {
  vi.stubGlobal('ResizeObserver', Observer);
  const user = userEvent.setup();
  render(
    <LocaleProvider locale="ar-SY">
      <QuickActionPills
        mode="scroll"
        testID="periods"
        pills={PILLS}
        selectedValues={['هذا الشهر']}
        onSelectionChange={() => {}}
      />
    </LocaleProvider>,
  );
  const row = screen.getByTestId('periods');
  // Gives the row, its content and the active pill fixed measures, then reports them as a browser
  // would. The row is 300 wide and the pill begins 100 from the left; only the content's width
  // differs between calls.
  const layOut = (content: number) =>
    act(async () => {
      const places = [
        { target: row, width: 300, left: 0 },
        { target: row.firstElementChild as Element, width: content, left: 0 },
        { target: screen.getByRole('checkbox', { name: 'هذا الشهر' }), width: 80, left: 100 },
      ];
      for (const { target, width, left } of places) {
        // Being `configurable`, the properties can be defined again by the second call.
        Object.defineProperty(target, 'offsetWidth', { value: width, configurable: true });
        Object.defineProperty(target, 'offsetLeft', { value: left, configurable: true });
      }
      tellSizes(places);
      await pause(20);
    });

  // Right to left, browsers count backwards from the right edge.
  await layOut(600);
  // This is -236. At 0 the row shows the content from 300 to 600, so now it shows 64 to 364, and
  // the pill, from 100 to 180, lies 36 inside the left edge.
  expect(row.scrollLeft).toBe(64 - 300);

  await user.click(screen.getByRole('checkbox', { name: 'اليوم' }));
  await layOut(650);
  // Scrolling anew at a width of 650 would give 64 - 350, so the unchanged value proves that the
  // row stayed put.
  expect(row.scrollLeft).toBe(64 - 300);
});

// An explicit `undefined` replaces the row's default of true, just as false does. The second
// group's own setting wins in both cases.
it.each([false, undefined])('opens no menu beside its pill where the row says: %s', async (isAnchored) => {
  isMouseDrivenUi$.set(true);
  onTestFinished(() => isMouseDrivenUi$.set(false));
  const user = userEvent.setup();
  const group = { kind: 'group', items: PILLS } as const;
  render(
    <SafeAreaProvider initialMetrics={windowMetrics}>
      <LocaleProvider locale="ar-SY">
        <QuickActionPills
          isAnchored={isAnchored}
          pills={[
            { ...group, label: 'الفترة' },
            { ...group, label: 'المدة', isAnchored: true },
          ]}
          selectedValues={[]}
          onSelectionChange={() => {}}
        />
      </LocaleProvider>
    </SafeAreaProvider>,
  );
  // Opens a menu, notes whether it is inside a dialog and closes it. Both groups have the same
  // items, so the old one must be gone from the page before the next call looks for its own.
  const isInDialog = async (name: string) => {
    await user.click(screen.getByRole('button', { name }));
    const item = await screen.findByRole('menuitemcheckbox', { name: 'اليوم' });
    const isModal = item.closest('[role=dialog]') !== null;
    await user.keyboard('{Escape}');
    await waitFor(() => expect(item.isConnected).toBe(false));
    return isModal;
  };
  expect([await isInDialog('الفترة'), await isInDialog('المدة')]).toEqual([true, false]);
});

const FilterSearch = () => <TextInput ref={useInitialFocus() as Ref<TextInput>} />;

it('opens each filter that the mouse comes to, but none while somebody types', async () => {
  isMouseDrivenUi$.set(true);
  onTestFinished(() => isMouseDrivenUi$.set(false));
  const user = userEvent.setup();
  render(
    <SafeAreaProvider initialMetrics={windowMetrics}>
      <LocaleProvider locale="ar-SY">
        <ViewportProvider width={1280} height={800}>
          <input aria-label="بحث" />
          <QuickActionPills
            openOnHover
            pills={[
              { kind: 'group', items: PILLS, label: 'الفترة' },
              {
                kind: 'custom',
                key: 'doctor',
                render: (props) => (
                  <QuickFilterPopover {...props} icon={User} isActive={false} title="تصفية حسب الطبيب" text="الطبيب">
                    <FilterSearch />
                  </QuickFilterPopover>
                ),
              },
            ]}
            selectedValues={[]}
            onSelectionChange={() => {}}
          />
        </ViewportProvider>
      </LocaleProvider>
    </SafeAreaProvider>,
  );
  const period = screen.getByRole('button', { name: 'الفترة' });
  const doctor = screen.getByRole('button', { name: 'الطبيب' });
  await user.hover(period);
  const menu = await screen.findByRole('menu', { name: 'الفترة' });
  await waitFor(() => expect(menu.contains(document.activeElement)).toBe(true));
  await user.hover(doctor);
  await waitFor(() => expect(menu.isConnected).toBe(false));
  // The panel is looked up only after a pause, so that one which closes again at once fails the
  // test.
  await pause(50);
  const panel = screen.getByRole('dialog', { name: 'تصفية حسب الطبيب' });
  await user.unhover(doctor);
  await waitFor(() => expect(panel.isConnected).toBe(false));

  // The search in a panel has the focus, but nobody types there.
  doctor.focus();
  await user.hover(doctor);
  await waitFor(() => expect(document.activeElement?.tagName).toBe('INPUT'));
  await user.hover(period);
  await user.unhover(await screen.findByRole('menu', { name: 'الفترة' }));
  await waitFor(() => expect(screen.queryByRole('menu')).toBeNull());

  const search = screen.getByRole('textbox', { name: 'بحث' });
  search.focus();
  await user.hover(period);
  await user.keyboard('سناء');
  // Leaves time for a menu to open if the hover were obeyed after all; without it, the next check
  // could pass too early.
  await pause(50);
  expect(screen.queryByRole('menu')).toBeNull();
  // All the letters arrived, so the hover didn't take the focus from the field.
  expect((search as HTMLInputElement).value).toBe('سناء');
});
