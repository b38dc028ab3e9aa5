/** How the owner arranged the till's menu: category names, and the ids of the products of each category. */
export type MenuOrder = { categories: string[]; products: Record<string, string[]> };
