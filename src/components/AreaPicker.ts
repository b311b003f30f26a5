/** An area as the cloud delivers it. The codes of the areas inside it begin with its own. */
export interface AreaNode {
  readonly code: string
  readonly name: string
  readonly hasChildren?: boolean
  readonly children?: readonly AreaNode[]
  /** under which a list shows it, see `firstLetter` */
  readonly letter?: string
}

// for each letter that a Chinese syllable can begin with, the first character in the order of pinyin
const LETTERS = [...'ABCDEFGHJKLMNOPQRSTWXYZ']
const FIRST = [...'阿八嚓哒妸发旮哈讥咔垃妈拏噢妑七呥仨它穵夕丫帀']
// characters that place names, or single places, read differently than that order assumes
const READ: Readonly<Record<string, string>> = {
  ...{ 单: 'S', 厦: 'X', 枞: 'Z', 泌: 'B', 浚: 'X', 涡: 'G', 番: 'P', 筠: 'J', 蔚: 'Y', 重: 'C', 长: 'C' },
  ...{ 乐清: 'Y', 尉犁: 'Y', 犍为: 'Q', 铅山: 'Y', 长子: 'Z' },
}

/** The letter under which lists show a name: S for 上海. */
export function firstLetter(name: string): string {
  const first = name.slice(0, 1)
  if (!/\p{Script=Han}/u.test(first)) return first.toUpperCase()
  const read = READ[name.slice(0, 2)] ?? READ[first]
  if (read) return read
  const { compare } = new Intl.Collator('zh-CN-u-co-pinyin')
  return LETTERS[FIRST.filter((one) => compare(one, first) <= 0).length - 1] ?? 'A'
}

const sorted = (areas: readonly AreaNode[]) =>
  areas.map((area) => ({ ...area, letter: firstLetter(area.name) })).sort((a, b) => a.letter.localeCompare(b.letter))

function below(areas: readonly AreaNode[], code: string): readonly AreaNode[] {
  const area = areas.find((one) => code.startsWith(one.code))
  if (!area?.children) return []
  return area.code === code ? area.children : below(area.children, code)
}

/** Makes the `load` of an area picker from a call that answers the whole tree: it is asked for once. */
export function areaTree(ask: () => Promise<readonly AreaNode[]>) {
  let tree: readonly AreaNode[] | undefined
  return async (parent?: AreaNode): Promise<readonly AreaNode[]> => {
    tree ??= await ask()
    return sorted(parent ? below(tree, parent.code) : tree)
  }
}
