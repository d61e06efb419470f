/** Only addresses: the treatment's page, in the layout, renders its subpages itself. */
export default () => null;
