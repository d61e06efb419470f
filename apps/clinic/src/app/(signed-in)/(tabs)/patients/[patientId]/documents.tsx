/** Only an address: the patient's page, in the layout, renders its tabs itself. */
export default () => null;
