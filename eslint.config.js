import { readdirSync, readFileSync } from 'node:fs'
import js from '@eslint/js'
import prettier from 'eslint-config-prettier'
import vue from 'eslint-plugin-vue'
import { defineConfig, globalIgnores } from 'eslint/config'
import tseslint from 'typescript-eslint'
import { lateAnswers } from './build/lateAnswers.js'

/** "today" is that of the building, wherever the phone is */
const today = ["NewExpression[callee.name='Date']", "CallExpression[callee.name='dayjs']"].map((now) => ({
  selector: `${now}[arguments.length=0]`,
  message: 'Use atProject() of utils/time, or dateText().',
}))
/** the calls that `api/endpoints` declares with one of these words */
const folder = 'src/api/endpoints'
const rows = readdirSync(folder).flatMap((file) => [
  ...readFileSync(`${folder}/${file}`, 'utf8').matchAll(/^ {2}(\w+): (change|replace|act|remove)\(/gm),
])
const declared = (...words) => `/^(${rows.flatMap(([, name, word]) => (words.includes(word) ? name : [])).join('|')})$/`
const CHANGING = declared('change', 'replace', 'act', 'remove')
const REPLACING = declared('replace')
const throughEngine =
  'CallExpression[callee.name=/^(useChange|use(Saving|Choice|Listed|Value|Acting|Removing)|actOnce|quietly|telling|sendAndFollow)$/]'
/** What changes something is waited for by the engine of changes, which also knows what to do without an answer. */
const changes = [
  // whoever only waits for the end of a call changes something; codes, sign-ins and the phone's own id are no changes
  "ExpressionStatement > AwaitExpression > CallExpression[callee.object.name='api'][callee.property.name!=/^(get|check|login)|ClientId$/]",
  `:matches(AwaitExpression, MemberExpression[property.name='then']) CallExpression[callee.object.name='api'][callee.property.name=${CHANGING}]:not(${throughEngine} *)`,
].map((selector) => ({
  selector,
  message:
    'A change goes through useChange() or useSaving() of src/api, and each call of its own in it through quietly().',
}))
/** What takes the place of a stored record is sent by the engines that read it again first. */
const replacing = [
  `CallExpression[callee.object.name='api'][callee.property.name=${REPLACING}]:not(CallExpression[callee.name=/^use(Saving|Choice|Listed|Value)$/] *)`,
  `CallExpression[callee.name='useChange'] MemberExpression[object.name='api'][property.name=${REPLACING}]`,
].map((selector) => ({
  selector,
  message: 'useSaving() and its like of src/api keep what others have changed meanwhile: let them send it.',
}))
/** What is done by a stored record is sent by the engine that looks first whether it still says what was agreed to. */
const acting = [
  [
    declared('act'),
    '(useActing|useRemoving|actOnce)',
    'useActing() of src/api asks anew if others have changed what this does: let it send it.',
  ],
  [declared('remove'), 'useRemoving', 'useRemoving() of src/api names what would be lost, and asks: let it send it.'],
].flatMap(([names, engine, message]) =>
  [
    `CallExpression[callee.object.name='api'][callee.property.name=${names}]:not(CallExpression[callee.name=/^${engine}$/] *)`,
    `CallExpression[callee.name='useChange'] MemberExpression[object.name='api'][property.name=${names}]`,
  ].map((selector) => ({ selector, message })),
)
/** whoever signs in must find nothing of the one before */
const signIn = {
  selector: "CallExpression[callee.object.name='session'][callee.property.name='setToken']",
  message: 'Use openSession() of features/session/signIn.',
}
/** codes are sent by "getCheckCode" and its like */
const isQuestion = (name) => !new RegExp(CHANGING.slice(1, -1)).test(name) && !/^(get)?[cC]heck|^login/.test(name)
const always = [...today, ...changes, signIn]
/** what is shown has the marks of the language */
const marks = ['toFixed', 'toLocaleString'].map((name) => ({
  selector: `MemberExpression[property.name='${name}']`,
  message: 'Use decimal() or written() of utils/figures for what is shown, rounded() to reckon.',
}))

export default defineConfig(
  globalIgnores(['dist', 'android', 'ios', '.local']),
  js.configs.recommended,
  tseslint.configs.recommended,
  vue.configs['flat/recommended'],
  { files: ['**/*.vue'], languageOptions: { parserOptions: { parser: tseslint.parser } } },
  {
    rules: {
      'no-undef': 'off', // the type checker does this
      'no-duplicate-imports': ['error', { allowSeparateTypeImports: true }],
      'vue/multi-word-component-names': 'off',
      'vue/require-default-prop': 'off', // an optional prop is undefined, as its type says
      'vue/block-lang': ['error', { script: { lang: 'ts' } }],
      'vue/component-api-style': ['error', ['script-setup']],
      'no-restricted-properties': [
        'error', // phones of three years ago do not have them
        { object: 'URL', property: 'canParse', message: 'Use addressOf() of utils/address.' },
        { object: 'URL', property: 'parse', message: 'Use addressOf() of utils/address.' },
        { object: 'AbortSignal', property: 'any', message: 'Use anySignal() of utils/signals.' },
      ],
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', varsIgnorePattern: '^_' }],
    },
  },
  {
    files: ['src/**'],
    ignores: ['src/shell/**', '**/*.test.ts'],
    rules: {
      'no-restricted-syntax': ['error', ...always],
      'no-restricted-globals': [
        'error',
        { name: 'localStorage', message: 'Declare the key with stored() or handover() of the shell.' },
        { name: 'fetch', message: 'Call the cloud through src/api, which uses send() of shell/phone/http.' },
      ],
    },
  },
  {
    files: ['src/{components,features,kinds,pages}/**'],
    ignores: ['**/*.test.ts'],
    rules: {
      'no-restricted-syntax': ['error', ...always, ...marks],
      'vue/no-restricted-syntax': ['error', ...marks],
    },
  },
  {
    // kinds of equipment only name these calls, for the engines
    files: ['src/{features,pages}/**'],
    ignores: ['**/*.test.ts'],
    rules: { 'no-restricted-syntax': ['error', ...always, ...marks, ...replacing, ...acting] },
  },
  {
    // whatever is not waited for says so with `void`; one project for all, whose types are read only once
    files: ['**/*.{ts,vue}'],
    languageOptions: {
      parserOptions: { project: './tsconfig.lint.json', extraFileExtensions: ['.vue'], parser: tseslint.parser },
    },
    rules: {
      '@typescript-eslint/no-floating-promises': 'error',
      '@typescript-eslint/no-misused-promises': ['error', { checksVoidReturn: false }],
    },
  },
  {
    files: ['src/{features,kinds,pages}/**'],
    ignores: ['**/*.test.ts', 'src/features/session/**'], // who moves the user knows where they stand
    plugins: { velacor: { rules: { 'late-answers': lateAnswers(isQuestion) } } },
    rules: { 'velacor/late-answers': 'error' },
  },
  prettier, // last: turns off the layout rules
)
