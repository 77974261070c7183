declare module 'moment/dist/locale/es'
