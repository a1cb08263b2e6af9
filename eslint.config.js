/*
 * Builds one flat list of lint settings in which shared presets come first and narrower blocks
 * follow. ESLint reads the list in order, and for a file that several blocks match, the later
 * setting of a rule replaces the earlier one along with its options. So the last blocks, which
 * loosen or tighten single rules for tests, src or some of its folders, depend on standing below
 * the general ones.
 */
import js from '@eslint/js'
import prettier from 'eslint-config-prettier'
import vue from 'eslint-plugin-vue'
import { defineConfig, globalIgnores } from 'eslint/config'
import typescript from 'typescript-eslint'
import imports from './tools/lint/imports.js'

// Such a spread says nothing, and hides members that the type does not know.
const EMPTY_SPREAD = {
  selector: 'ObjectExpression > SpreadElement > ObjectExpression',
  message: 'Write the members themselves.',
}

/**
 * Options of a repeated rule are not merged, so the src block has to name EMPTY_SPREAD again
 * beside its own selectors, or the spread check would be lost there. A file named additions.ts is
 * left out of that block and falls back to the general rule, which is why it may declare members
 * of another module's types. The prettier entry follows the presets because it switches off their
 * formatting rules.
 */
export default defineConfig(
  globalIgnores(['dist', '.cache', '.data', 'test-results', '**/*.scratch.*']),
  js.configs.recommended,
  typescript.configs.strict,
  vue.configs['flat/recommended'],
  prettier,
  {
    files: ['**/*.vue'],
    languageOptions: { parserOptions: { parser: typescript.parser } },
    rules: {
      'no-undef': 'off',
      'vue/no-undef-components': 'error',
      'vue/no-v-html': 'error',
      'vue/no-restricted-syntax': ['error', EMPTY_SPREAD],
      'vue/require-default-prop': 'off',
      // A part of a form edits the record that it was handed, but never replaces it.
      'vue/no-mutating-props': ['error', { shallowOnly: true }],
    },
  },
  {
    plugins: { imports },
    rules: {
      eqeqeq: ['error', 'always', { null: 'ignore' }],
      'no-restricted-syntax': ['error', EMPTY_SPREAD],
      'imports/no-cycle': 'error',
      'no-duplicate-imports': ['error', { allowSeparateTypeImports: true }],
      '@typescript-eslint/consistent-type-imports': ['error', { disallowTypeAnnotations: false }],
      '@typescript-eslint/no-import-type-side-effects': 'error',
      '@typescript-eslint/no-invalid-void-type': 'off',
      '@typescript-eslint/no-empty-object-type': ['error', { allowInterfaces: 'always' }],
      '@typescript-eslint/no-unused-vars': ['error', { ignoreRestSiblings: true }],
    },
  },
  {
    files: ['src/**', 'backend/**'],
    ignores: ['**/*.test.ts'],
    rules: { 'imports/one-way': 'error' },
  },
  {
    files: ['src/**'],
    ignores: ['**/*.test.ts', '**/additions.ts'],
    rules: {
      'no-restricted-syntax': [
        'error',
        EMPTY_SPREAD,
        {
          selector: 'TSModuleDeclaration[id.type="Literal"]',
          message: 'What a room adds to a shared type stands in its additions.ts.',
        },
        {
          selector: 'Literal[bigint], Identifier[name="BigInt"]',
          message: 'Older web views have no BigInt.',
        },
        {
          selector: 'Literal[regex.pattern=/\\(\\?<[=!]/]',
          message: 'Older web views cannot look behind in a pattern.',
        },
      ],
    },
  },
  {
    files: ['src/{domain,features,app}/**'],
    rules: {
      'no-restricted-imports': [
        'error',
        {
          name: '@/foundation/core/numbers/decimal',
          importNames: ['accAdd', 'accSub', 'accMul', 'accDiv', 'accRem'],
          message: 'These round unasked. Sums use exact.ts.',
        },
      ],
    },
  },
  {
    files: ['**/*.test.ts', 'e2e/**'],
    rules: { '@typescript-eslint/no-non-null-assertion': 'off' },
  },
)
