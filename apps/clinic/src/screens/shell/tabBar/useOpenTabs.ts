import { useCanAny } from '#/library/permissions/useCan';
import { type Tab, tabs } from './tabs';
import { useIsHomeOffered } from './useIsHomeOffered';

const useMay = (name: Tab['name']) => useCanAny(tabs.find((tab) => tab.name === name)?.abilities ?? []).ok;

/** The tabs that this member may open. */
export const useOpenTabs = (): Tab[] => {
  const may: Record<Tab['name'], boolean> = {
    dashboard: useIsHomeOffered(),
    patients: useMay('patients'),
    appointments: useMay('appointments'),
    tasks: useMay('tasks'),
    treatments: useMay('treatments'),
    transactions: useMay('transactions'),
    insights: useMay('insights'),
  };
  return tabs.filter(({ name }) => may[name]);
};

/** The tab with which the clinic opens: its patients, or the first tab of a member who may not see them. */
export const startOf = (open: readonly Tab[]): Tab['name'] =>
  open.some(({ name }) => name === 'patients') ? 'patients' : (open[0]?.name ?? 'patients');
