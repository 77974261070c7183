/** Replaces the tab lists that the running edition words differently. */
export function bottomTabsOfEdition() {}
export function overrideDoctorsTabForProviderSearch(_useProviderSearch: boolean) {}
