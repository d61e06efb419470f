import type { QuickAction } from '../../device/quickActions';

/** What the application's icon offers on a phone. */
export const shortcuts: readonly QuickAction[] = [
  {
    id: '0',
    title: 'إضافة مريض',
    icon: 'newpatient',
    params: { href: '/patients?new=patient', replace: true },
  },
];
