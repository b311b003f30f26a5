import js from '@eslint/js'
import prettier from 'eslint-config-prettier'
import vue from 'eslint-plugin-vue'
import { defineConfig, globalIgnores } from 'eslint/config'
import tseslint from 'typescript-eslint'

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
      'no-restricted-syntax': [
        'error', // "today" is that of the building, wherever the phone is
        ...["NewExpression[callee.name='Date']", "CallExpression[callee.name='dayjs']"].map((now) => ({
          selector: `${now}[arguments.length=0]`,
          message: 'Use atProject() of utils/time, or dateText().',
        })),
        {
          // who only waits for the end of a call changes something; codes, sign-ins and this phone's id are no changes
          selector:
            "ExpressionStatement > AwaitExpression > CallExpression[callee.object.name='api'][callee.property.name!=/^(get|check|login)|ClientId$/]",
          message: 'Use useChange() or useSaving() of src/api. What nobody waits for needs no await.',
        },
      ],
      'no-restricted-globals': [
        'error',
        { name: 'localStorage', message: 'Declare the key with stored() or handover() of the shell.' },
        { name: 'fetch', message: 'Call the cloud through src/api.' },
      ],
    },
  },
  { files: ['src/api/**'], rules: { 'no-restricted-globals': 'off' } },
  prettier, // last: turns off the layout rules
)
