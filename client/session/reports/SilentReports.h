/*
 * Gives the names of many game events an object that can be called with any values and does
 * nothing with them, so a line that reports such an event compiles and has no effect. The names
 * are constants of one empty type whose call operator is a template over its arguments. Nothing is
 * stored, sent or counted and the names share no state, so calls need no order and no preparation.
 */
#pragma once

// Moments that features name and that nobody is told of any more: Monitor::AddFriend(id) does nothing.
class SilentReports {
    // The type is private while its objects are public: other classes can call the names without
    // being able to spell the type. The operator has to stay const, because the objects it is
    // called on are const.
    struct Silent {
        // An empty list of values is accepted too, and temporaries bind to the const references
        // without a copy. The arguments themselves are still evaluated: a call given the result of
        // another function runs that function first, with all its side effects.
        template <class... Values>
        void operator()(const Values&...) const
        {
        }
    };

public:
    // Being inline, these need no definition in a source file. They can be const without an
    // initializer because Silent has no data members; one added there without a default value
    // would stop this declaration from compiling.
    static inline const Silent ChargeOpenStoreSuccess, ChargeOpenStoreFail, BattleLevelUp, RemoveBuilding,
        RemoveGangBuilding, RepairBuilding, RepairGangBuilding, GetDeadlineReward, CancelProduceWeapon,
        CancelTrainTroop, Enter, SetOutFromBase, SetOutFromCarrier, Abandon, Detect, Pacify, MakeSupply,
        CancelMakeSupply, Supply, AirDropSupply, AppointOfficer, UsePolicy, RefillPolicyPoint, ViewRewards,
        PurchaseInTradeStore, PurchaseInRookieStore, BackToLobby, QuitBattle, ChooseSection, CallForHelp, Transport,
        GangTransport, ViewMiniMap, DirectOnMiniMap, DirectToCoords, AddCoords, DeleteCoords, AddGangCoords,
        DeleteGangCoords, ScrollScreen, AddToGroup, DeleteFromGroup, NormalRecruit, NormalRecruit10, SpecialRecruit,
        SpecialRecruit10, EnhanceOfficer, EquipOfficer, DismissOfficer, LearnPolicy, ResetPolicy, DonateToGang,
        GetDonateBox, UpgradeGangTech, ChooseGangTech, UpgradeWeaponTech, ModifyWeapon, RefreshGangRandomStore,
        PurchaseInGangRandomStore, ApplyLoots, CancelApplyLoots, DistributeLoots, BuyInLootStore, OpenGangGift,
        OpenGangGiftAll, DeleteGangGift, ExamineMember, SetGangPosition, ExamineGangHelp, ChooseBattleMode,
        ChooseStartNow, ChooseBattleServer, ChooseBattleServerEnter, OpenChoosePolicyUI, ChoosePolicy,
        OpenChooseOfficerUI, ChooseOfficer, EnterBattleOk, EnterBattleBack, ActiveGangBattle, EnterGangBattleRoom,
        ViewGangBattleRoom, QuitGangBattleRoom, StartGangBattle, CancelStartGangBattle, EnterGangBattle,
        ProposeChallenge, ExamineChallenge, CompleteAchievement, FillupTroop, CancelFillupTroop, LevelupTroop,
        CancelLevelupTroop, CmdAirDrop, CmdLanding, CmdCannonade, CmdCancelCannonade, CmdSetup, CmdCancelSetup,
        CmdCovert, CmdCancelCovert, CmdStrategyMove, CmdCancelStrategyMove, CmdAssault, CmdCancelAssault, CmdBomb,
        CmdCancelBomb, CmdGuardAir, CmdCancelGuardAir, CmdPatrol, CmdCancelPatrol, CmdGuard, CmdCancelGuard,
        CmdActorDetail, CmdHold, RoleBattleCancelMatch, RoleBattleCreateGangRoom, RoleBattleEnterGangRoom,
        RoleBattleOpenGangRoom, RoleBattleCloseGangRoom, RoleBattleGangRoomStart, RoleBattleGangRoomCancelStart,
        RoleBattleGangRoomEnter, ClickBBS, ClickFAQ, ClickFB, ClickContact, ClickTwitter, ClickZhanKuang,
        SetRoleRongYuLevel, SetGangZhanJiLevel, DissolveGang, BackToBattleFromGangBattleUI, DissolveTroop,
        RebuiltGangCity, AddFriend, ChangeHeadIcon, ChangeGangBadge, WearMedal, SendMail, SendGangMail,
        GetDayResultRewards, SendChat, ChooseChatTab, UseChatEmotion, FirstEnterBattle, BeginGetGameCenterAccount,
        EndGetGameCenterAccount, BeginDownloadBattle, EndDownloadBattle, FreshmanLogin, FreshmanBeginDownloadBattle,
        FreshmanEndDownloadBattle, BeginDownloadResource, EndDownloadResource, EnterGame, GetCDKey, ShareCDKey,
        ConnectGatewayOK, GetDataUrlOK, CheckAllMapVersionOK, CheckBundleVersionOK, ConnectError, ChatConnectFailed,
        RequestDiplomacy, ResponseDiplomacyAlliance, ResponseDiplomacyNeutrality, SellGiftPackage, OpenVideoUrl,
        OpenVideoTab, VideoDownload, VideoClick, Reward, Purchase, Use, ChargeSuccess, Start, End, UpdateServer,
        UpdateAccount;
};
