/** A note on lists that show an operator only some of the clinics. */
export const CLINICS_IN_SIGHT = 'تظهر هنا العيادات التي يمكنك الاطّلاع عليها';
