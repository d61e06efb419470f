/** Does nothing on phones, whose system scrolls by itself to the field with the focus, and to no other. */
export const showFirstError = () => {};
