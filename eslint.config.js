/*
 * Joins the recommended TypeScript and Vue rules with rules of the house, entry by entry. Where
 * several entries match a file, the later one wins, and options given again for a rule replace the
 * earlier ones instead of adding to them. So a new entry with no-restricted-syntax must not match
 * files that another one covers, or those lose their selectors, and the last entry has to follow
 * the one that sets no-console.
 */
import vue from 'eslint-plugin-vue'
import typescript from 'typescript-eslint'
import importOrder from './scripts/import-order.js'
import rooms from './scripts/rooms.js'
import watchers from './scripts/watchers.js'

/** Phones stand anywhere, and their clocks may be wrong. */
const SHOP_TIME = "Time is the shop's: what it is now tells serverNow() of kit/clock, the rest domain/dates"

/** A part that didn't come at its first tap would never come again. */
const LATE_CODE = 'Code that comes later gets lost: late() and fetchCode() of kit/code ask for it again'

/**
 * The selector with this message looks at regex literals under src for an opening (?<= or (?<!, so
 * /(?<=a)b/ is reported, while a named group such as /(?<year>\d+)/ passes.
 */
const LOOKBEHIND = 'No page with a lookbehind loads on iPhones before iOS 16.4'

/**
 * An entry with nothing but ignores holds for the whole run, while ignores beside rules narrows
 * that entry alone. The entry for floating promises sets project because its rule needs type
 * information. Tests may call Date.now() but not new Date(). Under src an import() has to stand
 * inside a call to late, fetchCode, mayNeed or onDemand: late(() => import('./a.vue')) passes and
 * a bare import('./a.vue') is reported, except in the files which that entry ignores.
 */
export default typescript.config(
  { ignores: ['dist/', 'dist-maps/', 'node_modules/'] },
  ...typescript.configs.recommended,
  ...vue.configs['flat/essential'],
  {
    files: ['**/*.vue'],
    languageOptions: { parserOptions: { parser: typescript.parser } },
    rules: {
      'vue/no-v-html': 'error',
      'vue/require-explicit-emits': 'error',
      'vue/order-in-components': [
        'error',
        {
          order: [
            'name',
            'components',
            ['provide', 'inject'],
            'props',
            'emits',
            'setup',
            'data',
            'computed',
            'watch',
            [
              'onLoad',
              'onShow',
              'onHide',
              'onUnload',
              'onReachBottom',
              'onPullDownRefresh',
              'onBackPress',
              'onShareAppMessage',
              'LIFECYCLE_HOOKS',
            ],
            'methods',
          ],
        },
      ],
    },
  },
  {
    // What is left running on purpose says so with `void`.
    files: ['**/*.ts'],
    languageOptions: { parserOptions: { project: true } },
    rules: { '@typescript-eslint/no-floating-promises': 'error' },
  },
  {
    plugins: { house: { rules: { rooms, watchers, 'import-order': importOrder } } },
    rules: {
      'house/rooms': 'error',
      'house/watchers': 'error',
      'house/import-order': 'error',
      'vue/multi-word-component-names': 'off',
      '@typescript-eslint/no-explicit-any': 'off',
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', varsIgnorePattern: '^_' }],
      '@typescript-eslint/only-throw-error': 'off',
      '@typescript-eslint/no-empty-object-type': 'off',
      'no-console': ['error', { allow: ['info', 'warn', 'error'] }],
    },
  },
  {
    files: ['service/endpoints/**'],
    ignores: ['**/*.test.ts'],
    rules: {
      'no-restricted-syntax': [
        'error',
        ...[
          'AssignmentExpression[left.type="MemberExpression"]',
          'UpdateExpression[argument.type="MemberExpression"]',
          'UnaryExpression[operator="delete"]',
          'CallExpression[callee.object.name="Object"][callee.property.name="assign"]',
        ].map((selector) => ({ selector, message: 'A handler changes no records: it asks the world to' })),
      ],
    },
  },
  {
    files: ['service/**'],
    // These run on the phone, and nothing is won there.
    ignores: ['service/web/games/**'],
    rules: {
      'no-restricted-properties': [
        'error',
        { object: 'Math', property: 'random', message: 'It can be calculated: take the dice of the world' },
      ],
    },
  },
  {
    files: ['{src,service}/**'],
    ignores: ['src/kit/**', 'src/domain/dates.ts', 'service/index.ts', '**/*.{test,visit}.ts'],
    rules: { 'no-restricted-globals': ['error', { name: 'Date', message: SHOP_TIME }] },
  },
  {
    files: ['src/**'],
    // The table of pages, and what there is before the app.
    ignores: ['src/kit/code.ts', 'src/{routes,entry-route,main,start}.ts', '**/*.{test,visit}.ts'],
    rules: {
      'no-restricted-imports': ['error', { name: 'vue', importNames: ['defineAsyncComponent'], message: LATE_CODE }],
      'no-restricted-syntax': [
        'error',
        {
          selector: 'ImportExpression:not(CallExpression[callee.name=/^(late|fetchCode|mayNeed|onDemand)$/] *)',
          message: LATE_CODE,
        },
        { selector: 'Literal[regex.pattern=/\\(\\?<[=!]/]', message: LOOKBEHIND },
      ],
    },
  },
  {
    files: ['**/*.{test,visit}.ts'],
    rules: { 'no-restricted-syntax': ['error', { selector: 'NewExpression[callee.name="Date"]', message: SHOP_TIME }] },
  },
  { files: ['scripts/**', 'bench/**', '*.config.*'], rules: { 'no-console': 'off' } },
)
