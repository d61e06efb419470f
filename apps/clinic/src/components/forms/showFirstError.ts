/** The system of a phone scrolls to the field that has the focus by itself, and to no other. */
export const showFirstError = () => {};
