/** Titles and descriptions of the preferences that all members of a clinic share. */
export const CLINIC_PREFERENCE_COPY = {
  primaryColor: {
    title: 'اللون الأساسي للواجهة',
    description: 'إعداد على مستوى العيادة: يطبَّق على كل الأجهزة وجميع أعضاء العيادة.',
  },
  numberingSystem: {
    title: 'نظام الأرقام',
    description: 'يؤثّر هذا الإعداد على طريقة عرض الأرقام في التطبيق على كل الأجهزة ولجميع أعضاء العيادة.',
  },
  currencyDisplay: {
    title: 'عرض المبالغ',
    description:
      'يتحكّم هذا الإعداد بطريقة عرض المبالغ المالية في التطبيق على كل الأجهزة ولجميع أعضاء العيادة. سيُطبَّق على معظم أماكن عرض المبالغ، غير أنّ بعض المواضع قد تُظهر القيمة كاملةً دائمًا حين تكون الدقّة مهمّة.',
  },
  hourCycle: {
    title: 'نظام الساعة',
    description: 'يؤثّر هذا الإعداد على طريقة عرض الأوقات في التقويم على كل الأجهزة ولجميع أعضاء العيادة.',
  },
} as const;
