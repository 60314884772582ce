/** The app's page in the store of iOS. */
export const storePageUrl =
  import.meta.env.VITE_STORE_PAGE ?? "itms-apps://store.mirelo.example/app/id0";

export const storeReviewUrl = `${storePageUrl}?action=write-review`;
