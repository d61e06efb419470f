export const UNREALIZED_TOGGLE_LABEL = 'تضمين ما لم يدفعه المريض بعد';
