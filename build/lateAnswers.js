const ENGINES = /^(useLoad|useHomeData|usePagedList|usePolling|keepFresh)$/
/** whoever uses it sees to it themselves */
const NEWEST = '@/api/newest'

/**
 * Answers overtake each other on a slow line. So whoever asks the cloud does not write what it answers: an engine takes
 * the answer if it is the newest one. `isQuestion` tells by its name whether a call of `api` only asks.
 */
export const lateAnswers = (isQuestion) => ({
  create(context) {
    const { sourceCode } = context
    if (sourceCode.ast.body.some(({ source }) => source?.value === NEWEST)) return {}
    const functions = []
    const asksIn = (node) =>
      [...sourceCode.getText(node).matchAll(/\bapi\s*\.(\w+)/g)].some(([, name]) => isQuestion(name))
    const isEngine = ({ parent, type }) =>
      type !== 'FunctionDeclaration' && parent.type === 'CallExpression' && ENGINES.test(parent.callee.name ?? '')
    /** it hears an answer in `api.getIt().then(…)` */
    const hears = ({ parent }) =>
      parent.type === 'CallExpression' && parent.callee.property?.name === 'then' && asksIn(parent.callee.object)
    const inFinally = (node) =>
      node.parent && (node.parent.finalizer === node || (!/Function/.test(node.type) && inFinally(node.parent)))
    /** a variable of the module, or a field of anything */
    const isOutside = (left) =>
      left.type === 'MemberExpression' ||
      (left.type === 'Identifier' &&
        sourceCode.ast.body.some((one) => one.declarations?.some(({ id }) => id.name === left.name)))
    const report = (node) =>
      functions.at(-1)?.asked &&
      !inFinally(node) &&
      context.report({ node, message: 'Give the answer to useLoad() or its like, and write what follows in `take`.' })

    return {
      ':function': (node) => void functions.push({ asks: isEngine(node), asked: hears(node) }),
      ':function:exit': () => void functions.pop(),
      'AwaitExpression:exit'({ argument }) {
        const inside = functions.at(-1)
        if (inside && (inside.asks || asksIn(argument))) inside.asked = true
      },
      // what only fills a gap, or ends a waiting state, takes nothing back
      'AssignmentExpression:exit': (node) =>
        !/^(\?\?|\|\|)=$/.test(node.operator) &&
        typeof node.right.value !== 'boolean' &&
        isOutside(node.left) &&
        report(node),
      // with a key it is kept as the answer to just this question
      'CallExpression[callee.property.name=/^(set|put)$/][arguments.length=1]:exit': report,
    }
  },
})
