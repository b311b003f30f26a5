/*
 * Checks who decides the state of the switch: with `wish` a tap only emits the wanted value and
 * the owner's `checked` moves the switch, without it the switch turns at once.
 */
import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import Switch from './Switch.vue'

it('with `wish` tells what the user wants and waits for its owner', async () => {
  const below = vi.fn()
  const card = document.body.appendChild(document.createElement('div'))
  // Listens on the surrounding card to prove that a tap on the switch does not reach it.
  card.addEventListener('click', below)
  const view = mount(Switch, { props: { checked: '0', wish: true }, attachTo: card })
  const on = () => view.find('button').attributes('aria-checked')

  await view.find('button').trigger('click')
  expect([on(), view.emitted('change'), below.mock.calls.length]).toEqual(['false', [['1']], 0])
  await view.setProps({ checked: '1' })
  expect(on()).toBe('true')

  await view.setProps({ wish: false })
  await view.find('button').trigger('click')
  // `checked` is still '1' here, so the switch has turned by itself.
  expect([on(), view.emitted('change')!.at(-1)]).toEqual(['false', ['0']])
})

it('keeps the focus while its command runs, and takes no second tap', async () => {
  // Only an element attached to the document can hold the focus.
  const view = mount(Switch, { props: { wish: true, label: 'Lobby' }, attachTo: document.body })
  const button = view.find('button')
  button.element.focus()
  await button.trigger('click')
  await view.setProps({ busy: true })
  await button.trigger('click')
  expect([document.activeElement === button.element, view.emitted('change')]).toEqual([true, [['1']]])
})
