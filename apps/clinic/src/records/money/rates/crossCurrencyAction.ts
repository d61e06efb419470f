import CircleAlert from 'lucide-react-native/icons/circle-alert';
import Info from 'lucide-react-native/icons/info';
import TriangleAlert from 'lucide-react-native/icons/triangle-alert';
import type { IconComponent } from '#/components/Icon';
import type { NoticeTone } from '#/components/NoticeBox';
import type { CurrencyRateState } from './currencyRateState';

export type CrossCurrencyAction = Exclude<NoticeTone, 'success'>;

const actions: Readonly<Record<CurrencyRateState['status'], CrossCurrencyAction | null>> = {
  idle: null,
  loading: null,
  ok: 'info',
  stale: 'warning',
  missing: 'error',
};

/** The tone of the message about a rate; null while there is nothing to say. */
export const crossCurrencyAction = ({ status }: CurrencyRateState): CrossCurrencyAction | null => {
  const action = actions[status];
  if (action === undefined) throw new Error(`No rate is in the state "${status}"`);
  return action;
};

/** The icon that shows the message in a tooltip if there is no room for the text. */
export const crossCurrencyTooltipIcon: Readonly<Record<CrossCurrencyAction, { icon: IconComponent; color: string }>> = {
  info: { icon: Info, color: 'text-info-600' },
  warning: { icon: TriangleAlert, color: 'text-warning-600' },
  error: { icon: CircleAlert, color: 'text-error-600' },
};
