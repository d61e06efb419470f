/** The title of a form whose template has no name. */
export const NAMELESS_FORM = 'نموذج';
