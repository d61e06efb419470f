/** The types of answers from which a question can have one, in the picker's order. */
export const ANSWER_TYPES = [
  { key: 'string', textValue: 'نص قصير' },
  { key: 'text', textValue: 'نص طويل' },
  { key: 'boolean', textValue: 'نعم / لا' },
  { key: 'integer', textValue: 'رقم صحيح' },
  { key: 'decimal', textValue: 'رقم عشري' },
  { key: 'date', textValue: 'تاريخ' },
  { key: 'dateTime', textValue: 'تاريخ ووقت' },
  { key: 'choice', textValue: 'اختيار من قائمة' },
  { key: 'open-choice', textValue: 'اختيار من قائمة مع نص حر' },
];
