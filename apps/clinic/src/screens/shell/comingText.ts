/** For sections that stand in their place before they work. */
export const comingText = {
  title: 'هذا القسم قيد الإعداد',
  subtitle: 'لا يمكن استخدامه بعد. بيانات عيادتك المتعلقة به محفوظة.',
};
