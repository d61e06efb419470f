/** Only an address: the account's page, in the layout, renders its tabs itself. */
export default () => null;
