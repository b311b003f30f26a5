interface Permission {
  url?: string
  subList?: readonly Permission[] | null
}

/** All codes of a tree of permissions, a parent's before its children's. */
export const getPermissionList = (tree?: readonly Permission[] | null): string[] =>
  (tree ?? []).flatMap(({ url, subList }) => [...(url ? [url] : []), ...getPermissionList(subList)])
