/** How far a page or a list has come with its content. */
export type PageStatus = "loading" | "emptyData" | "error" | "success";
