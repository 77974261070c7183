/*
 * Mounts the phone's page, with its font and shared styles.
 */
import { createApp } from 'vue'
import '@fontsource-variable/atkinson-hyperlegible-next/index.css'
import '../src/shared/styles/look.css'
import Phone from './phone.vue'

createApp(Phone).mount('#phone')
