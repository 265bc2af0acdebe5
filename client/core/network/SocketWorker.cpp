/*
 * Connects the game's messages with its servers. Going out, Send turns a message into a frame and
 * passes it to the HTTP channels or to one of two sockets. Coming in, results and errors gather in
 * the inbox until HandOut, called by the loop, takes them: OnMessage leads to Process, which
 * unwraps packed replies, raises the listeners and ends the question that was answered. The
 * current inbox and the open questions are shared by all these paths, and disconnecting must clear
 * or replace both.
 */
#include "client/core/network/SocketWorker.h"

#include "client/core/CommonConfig.h"
#include "client/core/ConfigSets.h"
#include "client/core/GameSwitches.h"
#include "client/core/Manager.h"
#include "client/core/Shell.h"
#include "client/core/network/ConnectErrorCode.h"
#include "client/core/network/HttpChannels.h"
#include "client/core/network/Inflate.h"
#include "client/core/network/NetSocket.h"
#include "client/core/network/NetworkDiagnostics.h"
#include "client/core/network/ReplacedMessages.h"
#include "config/tables/settings.h"
#include "engine/Clock.h"
#include "engine/Log.h"
#include "engine/Loop.h"
#include "engine/assets/Download.h"
#include "protocol/codec/Frame.h"
#include "protocol/codec/Registry.h"
#include "protocol/messages/client/protocol.h"
#include "protocol/messages/common/protocol.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/compress.h"
#include "protocol/messages/lobby/login.h"
#include "protocol/messages/ls/common.h"

#include <algorithm>
#include <unordered_map>

using qvio::ProtocolConfig;

std::string SocketWorker::_ServerIP;
int32_t SocketWorker::_ServerPort;
std::string SocketWorker::_RecordServerIP;
int32_t SocketWorker::_RecordServerPort;

namespace {

constexpr double SecondsToConnect = 30;
constexpr size_t CheckFieldPlace = 12; // behind the frame's head and the body's length
constexpr int DeepestWrapper = 8;

const char* NameOf(NetChannelType channel)
{
    // The order must be that of NetChannelType, whose value is the index.
    static constexpr const char* names[] = {"Battle",       "Chat",         "Lobby",         "LobbySync",
                                            "Battle2Lobby", "Lobby2Battle", "VideoBroadcast"};
    return names[static_cast<int32_t>(channel)];
}

std::string NameOf(int32_t pid)
{
    const auto* item = ProtocolConfig::Find(pid);
    return item ? item->_name : "";
}

qvio::ByteView BodyOf(const std::string& frame)
{
    // Skips the 8 bytes of the frame's head. The view points into the frame and is good only as
    // long as that lives.
    return {reinterpret_cast<const uint8_t*>(frame.data()) + 8, frame.size() - 8};
}

// What the servers add to the hash of a request. Two requests go out before the client has its settings.
std::optional<int32_t> CheckAddend(int32_t pid)
{
    if (pid == DataURLReq::PROTOCOL_TYPE || pid == AllMapVersionReq::PROTOCOL_TYPE)
        return std::atoi(CommonConfig::Instance().Get("msgEncryptInt", "0").c_str());
    // Before the settings are ready, or without this entry, there is no addend, and MakeFrame
    // leaves the check field as marshalled.
    const auto* setting = ConfigSets::IsReady ? Config<TClientConfig>().Get("eMsgEncryptInt") : nullptr;
    return setting ? std::optional(std::atoi(setting->_value.c_str())) : std::nullopt;
}

qvio::Body ReadReply(int32_t request, const std::string& bytes)
{
    int32_t pid = 0;
    qvio::ByteView payload;
    if (!qvio::ReadFrame({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()}, pid, payload))
        throw std::runtime_error(fmt::format("Bad receive size when sending {}", request));
    const auto* item = ProtocolConfig::Find(pid);
    if (!item) throw std::runtime_error(fmt::format("Can't found protocol of id {}", pid));
    // Throws, like the failures above; SendWWW turns that into an error text.
    return item->Unmarshal(payload);
}

bool IsCompressed(int32_t pid)
{
    return pid == LobbyCompressDataRep::PROTOCOL_TYPE || pid == PosCompressDataRep::PROTOCOL_TYPE ||
           pid == LogicCompressDataRep::PROTOCOL_TYPE;
}

}

Ref<SocketWorker> SocketWorker::Instance()
{
    static Ref<SocketWorker> instance;
    return GameUtils::AddManager(instance);
}

SocketWorker::SocketWorker() = default;
SocketWorker::~SocketWorker() = default;

void SocketWorker::OnCreate()
{
    _inbox = std::make_shared<NetInbox>();
    // It keeps a reference to the questions, to skip requests that nobody waits for any more.
    _http = std::make_unique<HttpChannels>(_inbox, _questions);
    Loop::Messages().Add(this, &SocketWorker::HandOut);
}

void SocketWorker::OnDestroy()
{
    DisconnectBattleField();
    DisconnectKick();
}

void SocketWorker::Init()
{
    // Only a switch that says false stops it.
    if (GameUtils::Switch("NoPing", true)) StartRoutine(GameUtils::PingIp());
}

Signal<const qvio::Body&>& SocketWorker::Listeners(int32_t pid)
{
    // Never destroyed, so it can still be reached while static objects go. A signal is made at the
    // first request for its id, and its reference stays valid when the map grows.
    static auto& listeners = *new std::unordered_map<int32_t, Signal<const qvio::Body&>>;
    return listeners[pid];
}

// The servers reckon the hash of the fields too, and refuse a body whose check field differs.
std::string SocketWorker::MakeFrame(int32_t pid, const qvio::Type& type, const void* body)
{
    qvio::OctetsStream os;
    type.marshal(body, os);
    std::string frame = qvio::ToFrame(pid, os.Written());
    if (const auto addend = CheckAddend(pid)) {
        // Added as unsigned numbers, where overflow wraps around: 0xFFFFFFFF plus 2 gives 1. As
        // signed numbers the overflow would be undefined.
        const uint32_t check = static_cast<uint32_t>(qvio::GetHashCode(type, body)) + static_cast<uint32_t>(*addend);
        // Bytes 12 to 15 are replaced after marshalling: 8 of the head and 4 of the body's length
        // come before them.
        qvio::StoreBigEndian(reinterpret_cast<uint8_t*>(frame.data()) + CheckFieldPlace, check);
    }
    return frame;
}

void SocketWorker::Send(NetChannelType channel, int32_t pid, const qvio::Type& type, const void* body)
{
    Send(channel, pid, type, body, 0);
}

void SocketWorker::Send(NetChannelType channel, int32_t pid, const qvio::Type& type, const void* body, int32_t question)
{
    std::string frame = MakeFrame(pid, type, body);
    // OnMessage measures the ping from here when the poll's reply arrives.
    if (pid == LobbySynPoolReq::PROTOCOL_TYPE) _pollSentAt = Clock::Elapsed();
    // The view passed on points into the local frame and ends with this call.
    if (const Servers servers = _taken) return servers(channel, pid, BodyOf(frame));
    if (channel != NetChannelType::Battle && channel != NetChannelType::Lobby2Battle) {
        // Any HTTP channel may be the first to send, so the lobby's address is set here if nobody
        // has done it.
        if (!_http->HasAddress(NetChannelType::Lobby)) ConnectLobby();
        return _http->Send(channel, pid, std::move(frame), question);
    }
    const auto& socket = channel == NetChannelType::Battle ? _battleSocket : _kickSocket;
    if (!socket) return _inbox->SyncError({"BeginSend error: there is no connection", channel, -1, pid, question});
    // The question's number stays behind: a socket's reply doesn't name it, and AnsweredBy finds
    // the oldest one that fits.
    socket->Send(pid, std::move(frame));
}

void SocketWorker::SendOnce(const std::string& address, int32_t pid, std::string frame)
{
    if (const Servers servers = _taken) return servers(NetChannelType::Lobby2Battle, pid, BodyOf(frame));
    StartRoutine(SendOnceProtocolInternal(address, pid, std::move(frame)));
}

Routine SocketWorker::SendOnceProtocolInternal(std::string address, int32_t pid, std::string frame)
{
    Log::Warning("kick {0}", address);
    const auto socket = NetSocket::Open(_inbox, NetChannelType::Lobby2Battle, address, _ServerIP);
    const double end = Clock::RealNow() + SecondsToConnect;
    const auto settled = [socket, end] { return !socket->IsConnecting() || Clock::RealNow() >= end; };
    // Ends when the connection stands, when it has failed, or after 30 seconds.
    co_await Until(settled);
    // Three ends are possible. A socket that failed has already reported its own error, so only
    // one that is still connecting gets a timeout here.
    if (socket->IsConnected())
        socket->Send(pid, std::move(frame));
    else if (socket->IsConnecting())
        _inbox->SyncError(
            {"BeginConnect to " + address + " error", NetChannelType::Lobby2Battle, NetErrorResult::TimedOut, pid});
    // The frame just sent still goes out, because Close lets a connected socket finish its queue.
    socket->Close();
}

// Goes past the queue and the inbox: the receiver is called directly. The parameters are values
// because the coroutine outlives the call that started it.
Routine SocketWorker::SendWWW(NetChannelType channel, int32_t pid, std::string frame, WWWReceiver onReceive)
{
    const bool record = channel == NetChannelType::VideoBroadcast;
    const auto request = HttpChannels::Post(
        HttpChannels::Address(record ? _RecordServerIP : _ServerIP, record ? _RecordServerPort : _ServerPort, {}),
        std::move(frame), {});
    co_await request;

    qvio::Body reply;
    std::string error = request->Error();
    try {
        // ReadReply may throw on a bad size, an unknown id or a broken body. That becomes the
        // error text, so the receiver gets either a reply or an error.
        if (error.empty()) reply = ReadReply(pid, request->Body());
    } catch (const std::exception& failure) {
        error = failure.what();
    }
    if (!error.empty())
        Log::Error("Send www protocol error ,pid:{0}, pName:{1},channel:{2},error:{3}", pid, NameOf(pid),
                   NameOf(channel), error);
    onReceive(reply, error);
}

std::shared_ptr<NetSocket> SocketWorker::Connect(NetChannelType channel, const std::string& address)
{
    // When a test has taken the servers' place there is no socket, and Send hands messages over
    // before it looks for one.
    return _taken ? nullptr : NetSocket::Open(_inbox, channel, address, _ServerIP);
}

void SocketWorker::ConnectBattleField(const std::string& address)
{
    DisconnectBattleField();
    // Its greeting could come as late as into the battle, where it would be answered like the battle's own.
    DisconnectKick();
    _battleSocket = Connect(NetChannelType::Battle, address);
}

void SocketWorker::ConnectKick(const std::string& address)
{
    Log::Warning("kick {0}", address);
    DisconnectKick();
    _kickSocket = Connect(NetChannelType::Lobby2Battle, address);
}

void SocketWorker::DisconnectBattleField()
{
    // The order counts. The socket is taken out before it is closed, then its leftovers are
    // removed from the inbox. EndAll comes last because it runs the askers' callbacks, which find
    // the old connection already gone.
    _battleConnected = false;
    if (_battleSocket) std::exchange(_battleSocket, nullptr)->Close();
    _inbox->Forget(NetChannelType::Battle);
    _questions.EndAll(NetChannelType::Battle);
}

void SocketWorker::LeaveBattle()
{
    // Forgotten first, so EndAll in the next call finds no battle question and calls nobody back.
    _questions.Forget(NetChannelType::Battle);
    DisconnectBattleField();
}

void SocketWorker::DisconnectKick()
{
    _kickConnected = false;
    // Unlike the battle's, its messages stay in the inbox; OnConnect recognises a late greeting
    // because the socket no longer matches.
    if (_kickSocket) std::exchange(_kickSocket, nullptr)->Close();
}

// The lobby does what it has been asked, but whoever asked is gone. What still comes for him stays in the old inbox.
void SocketWorker::DisConnectAll()
{
    DisconnectBattleField();
    DisconnectKick();
    using enum NetChannelType;
    for (const NetChannelType channel : {Chat, Lobby, LobbySync, Battle2Lobby, VideoBroadcast})
        _questions.EndAll(channel);
    // Requests under way keep the old inbox, which HandOut no longer reads. The HTTP channels must
    // get the new one too, or later replies would be lost with the old.
    _inbox = std::make_shared<NetInbox>();
    _http->SetInbox(_inbox);
}

void SocketWorker::ConnectLobby(const std::string& roleId)
{
    const std::string address = HttpChannels::Address(_ServerIP, _ServerPort, roleId);
    _http->SetAddress(NetChannelType::Lobby, address);
    _http->SetAddress(NetChannelType::Battle2Lobby, address);
    // Only an address that carries a role counts as connected.
    _lobbyConnected = !roleId.empty();
}

void SocketWorker::ConnectVideoBroadcast(const std::string& roleId)
{
    const std::string address = HttpChannels::Address(_RecordServerIP, _RecordServerPort, roleId);
    Log::Info("====== Set _recordUri url: {0} ======", address);
    _http->SetAddress(NetChannelType::VideoBroadcast, address);
}

void SocketWorker::ConnectLobbySync(const std::string& ip, int32_t port, const std::string& roleId)
{
    _http->SetAddress(NetChannelType::LobbySync, HttpChannels::Address(ip, port, roleId));
}

void SocketWorker::ConnectHttpChat(const std::string& ip, int32_t port, const std::string& roleId)
{
    _http->SetAddress(NetChannelType::Chat, HttpChannels::Address(ip, port, roleId));
    _chatConnected = true;
}

void SocketWorker::SetPing(int32_t milliseconds)
{
    // Keeps the number between 1 and 999: an echo of 0 ms shows as 1, one of 5000 as 999.
    _ping = std::clamp(milliseconds, 1, 999);
    // Forgets the last poll, so a single one isn't measured twice.
    _pollSentAt = 0;
    // Listeners hear of it at the next HandOut.
    isRefreshPing = true;
}

void SocketWorker::HandOut()
{
    if (std::exchange(isRefreshPing, false)) onShowPingTitle.Raise(_ping);
    // A listener may call DisConnectAll, which replaces the inbox. This copy keeps the old one
    // alive, and the comparison in the loop then drops the messages that are left.
    const auto inbox = _inbox;
    for (const SocketState& state : inbox->TakeResults()) {
        if (inbox != _inbox) return;
        if (state._type == SocketStateType::Connect)
            OnConnect(state);
        else
            OnMessage(state);
    }
    // Comes after the results, so replies that arrived before a failure still answer their
    // questions.
    OnErrors(inbox->TakeErrors());
}

// A connection that was given up meanwhile doesn't count.
void SocketWorker::OnConnect(const SocketState& state)
{
    // The inbox holds the socket weakly; one that is already gone can't be the current one.
    const std::shared_ptr<NetSocket> socket = state._socket.lock();
    if (!socket) return;
    if (state._channel == NetChannelType::Battle && socket == _battleSocket) _battleConnected = true;
    if (state._channel == NetChannelType::Lobby2Battle && socket == _kickSocket) _kickConnected = true;
}

void SocketWorker::OnMessage(const SocketState& state)
{
    // For networks that let no echoes through.
    if (state._pid == LobbySynPoolRep::PROTOCOL_TYPE && _pollSentAt > 0 && GameUtils::Switch("NoPing", false))
        SetPing(static_cast<int32_t>(Clock::Elapsed() - _pollSentAt));
    // Set just while this message is processed, so that Process knows its channel and question,
    // also for the replies wrapped inside it.
    _arriving = &state;
    ProcessProtocol(state._pid, state._data);
    _arriving = nullptr;
    // Each request to the lobby has one reply. If it is another one than was expected, the lobby has still taken it.
    if (state._question != 0) _questions.End(state._question, Share(LobbyRequestRes::Data{}));
}

void SocketWorker::OnErrors(const std::vector<NetErrorResult>& errors)
{
    for (const NetErrorResult& error : errors) {
        Log::Error("{0} [{1}] {2} code:{3} at time {4}", NameOf(error._channel), NameOf(error._pid), error._message,
                   error._code, static_cast<float>(Clock::Now()));
        // Question ids start at 1, so an error without a question, with 0, ends none.
        _questions.End(error._question, {});
        // An error of the battle channel alone isn't enough: a send that came too early fails
        // while the socket still connects.
        if (error._channel != NetChannelType::Battle || !IsBattleLost()) continue;
        Shell::Current().ShowConnectionError(ConnectErrorCode::NoConnection);
        _questions.EndAll(NetChannelType::Battle);
    }
}

bool SocketWorker::IsBattleLost() const
{
    // A socket that neither connects nor is connected has failed. Without a socket, nothing is
    // lost: the client left by itself.
    return _battleSocket && !_battleSocket->IsConnecting() && !_battleSocket->IsConnected();
}

void SocketWorker::Process(int32_t pid, qvio::ByteView payload, int depth)
{
    const auto* item = ProtocolConfig::Find(pid);
    if (!item) return Log::Once(LogLevel::Error, fmt::format("Can't found protocol of id {}", pid));
    const bool isRead = RunStep([&] {
        const qvio::Body body = item->Unmarshal(payload);
        // A wrapper has no listeners of its own here; its contents have been through Process
        // already.
        if (Unwrap(body, depth)) return;
        // Looked up before the listeners run, because one of them may ask the same again, and this
        // reply must not answer that new question.
        const int32_t question =
            _arriving ? _questions.AnsweredBy(_arriving->_channel, _arriving->_question, pid, body) : 0;
        ReplacedMessages::HandOut(item->_name, body, [&] { Listeners(pid).Raise(body); });
        // With 0, or when a listener has already ended it, this does nothing.
        _questions.End(question, body);
    });
    // Nobody knows what a broken reply says: its asker has none.
    if (!isRead && _arriving) _questions.End(_arriving->_question, {});
}

// The servers pack large replies, and send several small ones in one.
bool SocketWorker::Unwrap(const qvio::Body& body, int depth)
{
    if (const auto packed = body.As<LobbyCompressDataRep>())
        ProcessCompressData(packed->protocolId, packed->compressData, depth);
    else if (const auto packed = body.As<PosCompressDataRep>())
        ProcessCompressData(packed->protocolId, packed->compressData, depth);
    else if (const auto packed = body.As<LogicCompressDataRep>())
        ProcessCompressData(packed->protocolId, packed->compressData, depth);
    else if (const auto batch = body.As<PosBatchProtocolDataRep>())
        for (const auto& each : batch->protocolDatas)
            ProcessInner(each->protocolId, each->protocolData.View(), depth);
    else
        return false;
    return true;
}

void SocketWorker::ProcessCompressData(int32_t pid, const qvio::Octets& packed, int depth)
{
    // A compressed reply directly inside another is dropped; Unwrap still counts it as handled.
    if (IsCompressed(pid)) return;
    const qvio::ByteView bytes = Utils::BrindleDecompressWithCache(packed.View());
    // The unpacked bytes begin with a length that must not exceed their number: of 20 bytes, a
    // leading 21 is refused. The size is checked first, so the four bytes can be read.
    if (bytes.size() < 4 || qvio::LoadBigEndian<uint32_t>(bytes.data()) > bytes.size())
        throw qvio::MarshalException("a compressed " + NameOf(pid) + " is cut");
    ProcessInner(pid, bytes, depth);
}

void SocketWorker::ProcessInner(int32_t pid, qvio::ByteView payload, int depth)
{
    // Wrappers may nest, so the depth is carried along: a reply at depth 7 may still hold another,
    // one at depth 8 may not. The exception ends the step in the Process that was unwrapping.
    if (depth == DeepestWrapper) throw qvio::MarshalException("replies are wrapped too deeply");
    Process(pid, payload, depth + 1);
}

void SocketWorker::Receive(NetChannelType channel, int32_t pid, qvio::ByteView body)
{
    // Puts a message into the inbox as if it had come from the network, without a question's
    // number; the next HandOut delivers it.
    _inbox->SyncResult({SocketStateType::Recive, channel, {}, pid, {body.begin(), body.end()}});
}
