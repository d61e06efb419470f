/** Under lists that leave out the clinics that others look after. */
export const CLINICS_IN_SIGHT = 'تظهر هنا العيادات التي يمكنك الاطّلاع عليها';
